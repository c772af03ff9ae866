import { SensitiveClipboard } from '#/core/privacy/sensitive_clipboard';
import { replaceSnackBar } from '#/core/sharing/replace_snack_bar';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { KitMessages } from '#/l10n/kit_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';

interface CopiedValue {
  readonly value: string;
  readonly confirmation: string;
  /** The device keeps it on the clipboard no longer than need be. */
  readonly isSensitive: boolean;
}

/** Copies, tells the user whether that worked, and answers the same. */
export async function copyValue(
  view: Element,
  { value, confirmation, isSensitive }: CopiedValue,
): Promise<boolean> {
  const isCopied = await copy(value, isSensitive);
  replaceSnackBar(view, isCopied ? confirmation : KitMessages.unexpectedError);
  return isCopied;
}

async function copy(value: string, isSensitive: boolean): Promise<boolean> {
  try {
    if (isSensitive) {
      return await SensitiveClipboard.copy(value);
    }
    await sl.get(deviceToken).clipboard.writeText(value);
    return true;
  } catch (error) {
    AppLogger.w(`ViewSeed: not copied (${errorType(error)}).`);
    return false;
  }
}
