import { beforeEach, expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { HapticsController } from './haptics_controller';

let device: FakeDevice;
const felt = () => device.channels.calls.map(({ value }) => value);

beforeEach(() => {
  device = createFakeDevice();
});

test('the first of two haptics within 40 ms wins', () => {
  const haptics = new HapticsController(device.preferences, device);
  haptics.success();
  device.clock.advance(30);
  haptics.tap();
  device.clock.advance(10);
  haptics.selection();
  expect(felt()).toEqual(['success', 'selection']);
});

test('the switch is kept and told, and switching on can be felt', async () => {
  const haptics = new HapticsController(device.preferences, device);
  const told: boolean[] = [];
  device.preferences.addListener(() => told.push(haptics.enabled));
  await haptics.setEnabled(true);
  await haptics.setEnabled(false);
  haptics.tap();
  expect(new HapticsController(device.preferences, device).enabled).toBe(false);
  expect(felt()).toEqual([]);
  await haptics.setEnabled(true);
  expect(felt()).toEqual(['tap']);
  expect(told).toEqual([false, true]);
});

test("a device without the channel gives the toolkit's haptics", async () => {
  const haptics = new HapticsController(device.preferences, device);
  for (const kind of ['tap', 'selection', 'success'] as const) {
    haptics[kind]();
    device.clock.advance(100);
  }
  await new Promise((resolve) => setTimeout(resolve));
  expect(device.haptics.felt).toEqual(['lightImpact', 'selectionClick', 'mediumImpact']);
});
