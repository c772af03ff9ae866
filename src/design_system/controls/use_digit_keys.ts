import { type RefObject, useEffect, useEffectEvent } from 'react';
import { dropFocus, pressedByEnter } from './drop_focus';

interface DigitKeys {
  readonly onDigit: (digit: string) => void;
  readonly onBackspace: () => void;
  /** A point or a comma, whichever the keyboard has. */
  readonly onDecimal?: () => void;
  readonly onEnter?: () => void;
}

/** Lets a keyboard type too, wherever the focus is, while `view` can be reached. */
export function useDigitKeys(
  view: RefObject<HTMLElement | null>,
  { onDigit, onBackspace, onDecimal, onEnter }: DigitKeys,
): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const isShortcut = event.ctrlKey || event.metaKey || event.altKey;
    // Somebody else's, such as the Enter that ends a field in whose place the keypad comes.
    if (event.defaultPrevented || isShortcut || !view.current || view.current.closest('[inert]')) {
      return;
    }
    if (event.key === 'Backspace') {
      onBackspace();
    } else if (event.repeat) {
      return;
    } else if (/^\d$/.test(event.key)) {
      dropFocus();
      onDigit(event.key);
    } else if (/^[.,]$/.test(event.key)) {
      dropFocus();
      onDecimal?.();
    } else if (event.key === 'Enter' && !document.activeElement?.matches(pressedByEnter)) {
      onEnter?.();
    }
  });
  useEffect(() => {
    const begin = performance.now();
    // The press that has brought the view here was meant for the one before.
    const listen = (event: KeyboardEvent) => event.timeStamp >= begin && onKeyDown(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);
}
