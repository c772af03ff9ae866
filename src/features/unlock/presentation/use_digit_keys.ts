/*
 * Listens on the window and forwards digits and Backspace to the callbacks.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';

interface DigitKeys {
  readonly onDigit: (digit: string) => void;
  readonly onBackspace: () => void;
}

/** Lets a keyboard type too, wherever the focus is, while `view` can be reached. */
export function useDigitKeys(view: RefObject<HTMLElement | null>, { onDigit, onBackspace }: DigitKeys): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const isShortcut = event.ctrlKey || event.metaKey || event.altKey;
    // An inert ancestor means that something covers the view, and keys must not reach it then.
    if (isShortcut || !view.current || view.current.closest('[inert]')) {
      return;
    }
    if (event.key === 'Backspace') {
      onBackspace();
    } else if (/^\d$/.test(event.key) && !event.repeat) {
      // A digit held down counts once, while a held Backspace goes on deleting.
      onDigit(event.key);
    }
  });
  useEffect(() => {
    // One listener per mount is enough, as the effect event sees the latest callbacks.
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
