import { type RefObject, useEffect, useEffectEvent } from 'react';
import { flushSync } from 'react-dom';
import { isForKeypad, takeEarlyDigits } from '#/toolkit/navigation/early_digits';
import { typesText } from '#/toolkit/navigation/use_layer_focus';
import { dropFocus, pressedByEnter } from './drop_focus';

interface DigitKeys {
  readonly onDigit: (digit: string) => void;
  readonly onBackspace: () => void;
  /** A point or a comma, whichever the keyboard has. */
  readonly onDecimal?: () => void;
  readonly onEnter?: () => void;
  /** Ctrl+V and the like, beside all text fields. */
  readonly onPaste?: () => void;
}

/** Lets a keyboard type too, wherever the focus is, while `view` can be reached. */
export function useDigitKeys(
  view: RefObject<HTMLElement | null>,
  { onDigit, onBackspace, onDecimal, onEnter, onPaste }: DigitKeys,
): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const isShortcut = event.ctrlKey || event.metaKey || event.altKey;
    // Somebody else's, such as the Enter that ends a field in whose place the keypad comes.
    if (event.defaultPrevented || isShortcut || !view.current || view.current.closest('[inert]')) {
      return;
    }
    takeEarlyDigits();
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
  const onPasted = useEffectEvent(({ target }: ClipboardEvent) => {
    const isForText = target instanceof Element && target.matches(typesText);
    if (onPaste && !isForText && view.current?.closest('[inert]') === null) {
      dropFocus();
      onPaste();
    }
  });
  useEffect(() => {
    const ending = new AbortController();
    window.addEventListener('paste', (event) => onPasted(event), { signal: ending.signal });
    const begin = performance.now();
    // The press that has brought the view here was meant for the one before. Digits after it may come late from a busy phone.
    const listen = (event: KeyboardEvent) =>
      (event.timeStamp >= begin || isForKeypad(event)) && onKeyDown(event);
    const start = () => window.addEventListener('keydown', listen, { signal: ending.signal });
    const early = takeEarlyDigits();
    if (early.length === 0) {
      start();
      return () => ending.abort();
    }
    const timer = setTimeout(() => {
      // Each is added to a text that has to be drawn first.
      for (const digit of [...early, ...takeEarlyDigits()]) {
        flushSync(() => onKeyDown(digit));
      }
      start();
    });
    return () => {
      clearTimeout(timer);
      ending.abort();
    };
  }, []);
}
