/*
 * Passes a text that isn't blank to the device's share sheet, placed at the control that asked.
 * The promise resolves even when sharing fails, which only the log tells. A message appears just
 * for the outcome "copied".
 */
import { KitMessages } from '#/l10n/kit_messages';
import { deviceToken } from '#/platform/device';
import type { ShareRequest } from '#/platform/sharing/share_sheet';
import { sl } from '#/toolkit/locator';
import { AppLogger } from '../utils/logger';
import { replaceSnackBar } from './replace_snack_bar';

/** Offers a text to other apps; `view` is the control that asked. Blank texts are ignored. */
export async function shareText(text: string, view: Element, subject?: string): Promise<void> {
  if (text.trim() === '') {
    return;
  }
  try {
    const outcome = await sl.get(deviceToken).shareSheet.share({ text, subject, anchor: anchorOf(view) });
    if (outcome === 'copied') {
      replaceSnackBar(view, KitMessages.copiedToClipboard);
    }
  } catch (error) {
    AppLogger.e('Share: failed', error);
  }
}

function anchorOf(view: Element): ShareRequest['anchor'] {
  const { x, y, width, height } = view.getBoundingClientRect();
  // A view without a size, such as one that isn't laid out, gives no usable place, so the request
  // goes without an anchor.
  return width > 0 && height > 0 ? { x, y, width, height } : undefined;
}
