import { KitMessages } from '#/l10n/kit_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { replaceSnackBar } from './replace_snack_bar';

/**
 * Copies and then tells the user so. Rejects when the text did not reach the clipboard: the user is told, since
 * an older address may still be in there, and the control that asked must not say "Copied" either.
 */
export async function copyToClipboard(view: Element, text: string, message: string): Promise<void> {
  let notice: string = KitMessages.unexpectedError;
  try {
    await sl.get(deviceToken).clipboard.writeText(text);
    notice = message;
  } finally {
    replaceSnackBar(view, notice);
  }
}
