import { afterEach, expect, test } from 'vitest';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { openLink } from './open_link';

afterEach(() => sl.reset());

test('an address that no app takes is told apart from a system that can’t be asked', async () => {
  const device = createFakeDevice();
  sl.registerSingleton(deviceToken, device);
  const { links } = device;
  const errors: unknown[] = [];
  const open = () => openLink('tel:1', (error) => errors.push(error));
  expect(await open()).toBe(true);
  links.answer = false;
  expect([await open(), errors]).toEqual([false, []]);
  links.answer = new Error('no system');
  expect([await open(), errors]).toEqual([false, [links.answer]]);
});
