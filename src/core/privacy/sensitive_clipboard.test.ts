/*
 * Checks that a copy counts as done only when the device replies with true itself. Each case gives
 * the fake device a reply, an error or no method at all, then compares the result and the number
 * of channel calls.
 */
import { afterEach, expect, test } from 'vitest';
import { ChannelError } from '#/platform/channels/channels';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { SensitiveClipboard } from './sensitive_clipboard';

afterEach(() => sl.reset());

// One call is expected unless a case says otherwise: failed calls count too, and only the empty
// text never reaches the channel.
test.each<{ name: string; text?: string; copy?: () => unknown; copied: boolean; calls?: number }>([
  { name: 'a copied text', copy: () => true, copied: true },
  { name: 'an empty text', text: '', copy: () => true, copied: false, calls: 0 },
  { name: 'an odd reply', copy: () => 'yes', copied: false },
  { name: 'a device without the channel', copied: false },
  {
    name: 'a device that fails',
    copy: () => {
      throw new ChannelError('error', 'not allowed');
    },
    copied: false,
  },
])('$name: $copied', async ({ text = 'zoo zoo', copy, copied, calls = 1 }) => {
  const device = createFakeDevice();
  sl.registerSingleton(deviceToken, device);
  device.channels.methods.set('doz.iredarezavovi.ziv/sensitive_clipboard', copy ? { copy } : {});
  expect(await SensitiveClipboard.copy(text)).toBe(copied);
  expect(device.channels.calls).toHaveLength(calls);
});
