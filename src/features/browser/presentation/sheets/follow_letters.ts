import type { KeyboardEvent } from 'react';

/** Between two letters of a name. */
const longestPauseMs = 1_000;

/** So much of a name is typed. */
let typed = '';
let typedAt = 0;

/** For a list of buttons: letters lead to the next one that begins with them, as in any list of a browser. */
export function followLetters(event: KeyboardEvent<HTMLElement>): void {
  const { altKey, ctrlKey, currentTarget, key, metaKey, timeStamp } = event;
  const isNew = timeStamp - typedAt > longestPauseMs;
  // Only within a name a space presses nothing.
  if (key.length !== 1 || altKey || ctrlKey || metaKey || (isNew && key === ' ')) {
    return;
  }
  event.preventDefault();
  typed = (isNew ? '' : typed) + key.toLowerCase();
  typedAt = timeStamp;
  const items = [...currentTarget.querySelectorAll<HTMLElement>('button:enabled')];
  const place = items.findIndex((item) => item.matches(':focus')) + (isNew ? 1 : 0);
  [...items.slice(place), ...items.slice(0, place)]
    .find(({ textContent }) => textContent.toLowerCase().startsWith(typed))
    ?.focus();
}
