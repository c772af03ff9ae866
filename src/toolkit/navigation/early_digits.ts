import type { Cancel } from '../cancel';
import { typesText } from './use_layer_focus';

/** A number that was typed longer ago wasn't meant for the keypad that comes now. */
const longestWaitMs = 1_000;
/** Between two digits of a number. */
const longestPauseMs = 2_000;

const isOfNumber = /^([\d.,]|Backspace)$/;

let keys: readonly KeyboardEvent[] = [];
let lastKey = Number.NEGATIVE_INFINITY;

/** Whoever types fast begins with a number before its keypad is there. */
export function noteEarlyDigits(): Cancel {
  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true };
  const note = (event: KeyboardEvent) => {
    if (isForKeypad(event)) {
      keys = isTypingNumber() ? [...keys, event] : [event];
      lastKey = event.timeStamp;
    } else if (event.key !== 'Shift') {
      forget();
    }
  };
  window.addEventListener('keydown', note, options);
  window.addEventListener('pointerdown', forget, options); // They weren't meant for what it opens.
  return () => ending.abort();
}

/** Whether it belongs to a number, and to no text field. */
export function isForKeypad({ key, target }: KeyboardEvent): boolean {
  return isOfNumber.test(key) && !(target instanceof Element && target.matches(typesText));
}

/**
 * The whole number that was typed since the last other key or press. Whoever takes digits as they come has to call it, too:
 * nobody gets them twice.
 */
export function takeEarlyDigits(): readonly KeyboardEvent[] {
  const taken = keys;
  forget();
  return performance.now() - lastKey < longestWaitMs ? taken : [];
}

/** For a press that is carried out only now: the number that was typed after it is as young as what it opens. */
export function keepEarlyDigits(): void {
  lastKey = keys.length > 0 ? performance.now() : lastKey;
}

export function isTypingNumber(): boolean {
  return performance.now() - lastKey < longestPauseMs;
}

function forget(): void {
  keys = [];
}
