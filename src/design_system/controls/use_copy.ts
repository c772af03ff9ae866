import { useEffect, useRef, useState } from 'react';
import { copyToClipboard } from '#/core/address/copy_to_clipboard';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';

interface Copy {
  /** For a moment after a copy, counted from the last one. */
  readonly isCopied: boolean;
  /** `view` is the control that asked, `message` tells the user that it worked. */
  readonly copy: (view: Element, text: string, message: string) => void;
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
      return;
    }
    if (view.isConnected) {
      setIsCopied(true);
      cancelReset.current();
      cancelReset.current = startTimer(copiedMs, () => setIsCopied(false));
    }
  };
  return { isCopied, copy };
}
