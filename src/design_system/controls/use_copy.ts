import { useEffect, useRef, useState } from 'react';
import { copyToClipboard } from '#/core/sharing/copy_to_clipboard';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';

interface Copy {
  /** For a moment after a copy, counted from the last one. */
  readonly isCopied: boolean;
  /**
   * `view` is the control that asked, `message` tells the user that it worked. Answers whether the text has reached the
   * clipboard.
   */
  readonly copy: (view: Element, text: string, message: string) => Promise<boolean>;
}

/** For a control that copies a text and then says so in its own place, too. */
export function useCopy(copiedMs = 1_700): Copy {
  const [isCopied, setIsCopied] = useState(false);
  const cancelReset = useRef<Cancel>(() => {});
  useEffect(() => () => cancelReset.current(), []);

  const copy: Copy['copy'] = async (view, text, message) => {
    try {
      await copyToClipboard(view, text, message);
    } catch (error) {
      AppLogger.w(`Clipboard: nothing copied (${errorType(error)}).`);
      return false;
    }
    if (view.isConnected) {
      setIsCopied(true);
      cancelReset.current();
      cancelReset.current = startTimer(copiedMs, () => setIsCopied(false));
    }
    return true;
  };
  return { isCopied, copy };
}
