import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeClipboard } from '../clipboard/fake_clipboard';
import { FakeClock } from '../clock/fake_clock';
import { FakeAppLifecycle } from '../lifecycle/fake_app_lifecycle';
import { FakeChannels } from './fake_channels';
import { sensitiveClipboard, sensitiveClipboardChannel } from './sensitive_clipboard';

const phrase = 'abandon ability able';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

function setUp() {
  const device = {
    clipboard: new FakeClipboard(),
    clock: new FakeClock(),
    lifecycle: new FakeAppLifecycle(),
  };
  const rights = { mayLook: true };
  const channels = new FakeChannels();
  channels.methods.set(
    sensitiveClipboardChannel,
    sensitiveClipboard(device, async () => rights.mayLook),
  );
  return {
    ...device,
    rights,
    copy: (text: string) => channels.channel(sensitiveClipboardChannel).invoke('copy', { text }),
    async pass(milliseconds: number) {
      device.clock.advance(milliseconds);
      await vi.advanceTimersByTimeAsync(milliseconds);
    },
  };
}

test('a secret leaves the clipboard after a minute', async () => {
  const { clipboard, copy, pass } = setUp();
  expect(await copy(phrase)).toBe(true);
  await pass(59_000);
  expect(clipboard.text).toBe(phrase);
  await pass(1_000);
  expect(clipboard.text).toBe('');
});

test('what the user copied later stays', async () => {
  const { clipboard, copy, pass } = setUp();
  await copy(phrase);
  clipboard.text = 'an address';
  await pass(60_000);
  expect(clipboard.text).toBe('an address');
});

test('a window that is behind another clears when it comes back, and only when it may look', async () => {
  const { clipboard, copy, lifecycle, pass, rights } = setUp();
  await copy(phrase);
  lifecycle.moveTo('paused');
  await pass(3_600_000);
  expect(clipboard.text).toBe(phrase);
  rights.mayLook = false;
  lifecycle.moveTo('resumed');
  await pass(0);
  expect(clipboard.text).toBe(phrase);
  rights.mayLook = true;
  lifecycle.moveTo('inactive');
  lifecycle.moveTo('resumed');
  await pass(0);
  expect(clipboard.text).toBe('');
});

test('a text that did not reach the clipboard is an error', async () => {
  const { clipboard, copy } = setUp();
  clipboard.writeText = () => Promise.reject(new Error('not allowed'));
  await expect(copy(phrase)).rejects.toMatchObject({ name: 'ChannelError', message: 'not allowed' });
});
