import { startTimer } from '#/toolkit/timers';
import type { Clipboard } from '../clipboard/clipboard';
import { mayReadUnasked } from '../clipboard/may_read_unasked';
import type { DeviceClock } from '../clock/device_clock';
import type { AppLifecycle } from '../lifecycle/app_lifecycle';
import type { ChannelMethods } from './channel_methods';
import { ChannelError } from './channels';

export const sensitiveClipboardChannel = 'doz.iredarezavovi.ziv/sensitive_clipboard';

/** How long a secret may lie on the clipboard. */
const keepTime = 60_000;

const doNothing = () => {};

/**
 * Answered in the page, which alone reaches the browser's clipboard. A browser can't mark a text as secret, so
 * it is taken off the clipboard after a while, unless something else lies there by then. That takes a window in
 * front, and the right to look: the user is never asked for it out of the blue.
 */
export function sensitiveClipboard(
  device: { readonly clipboard: Clipboard; readonly clock: DeviceClock; readonly lifecycle: AppLifecycle },
  mayLook: () => Promise<boolean> = mayReadUnasked,
): ChannelMethods {
  const { clipboard, clock, lifecycle } = device;
  let stopWaiting = doNothing;

  function clearLater(secret: string): void {
    stopWaiting();
    const clearTime = clock.elapsed() + keepTime;
    const clearWhenDue = async () => {
      if (lifecycle.state !== 'resumed' || clock.elapsed() < clearTime || !(await mayLook())) {
        return;
      }
      try {
        const found = await clipboard.readText();
        if (found === secret) {
          await clipboard.writeText('');
        }
        if (found !== null) {
          stop();
        }
      } catch {
        // The window may have lost the keyboard meanwhile: its next return to the front tries again.
      }
    };
    const cancelTimer = startTimer(keepTime, clearWhenDue);
    const cancelObserver = lifecycle.observe(clearWhenDue);
    const stop = () => {
      cancelTimer();
      cancelObserver();
      // Any function made in here would keep the secret in memory.
      stopWaiting = doNothing;
    };
    stopWaiting = stop;
  }

  return {
    async copy(value) {
      const { text } = value as { readonly text?: unknown };
      if (typeof text !== 'string') {
        throw new ChannelError('bad_arguments', 'copy needs a text');
      }
      await clipboard.writeText(text);
      clearLater(text);
      return true;
    },
  };
}
