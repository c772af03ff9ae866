import type { KeyboardEvent } from 'react';

/** Between two letters of a name. */
const longestPauseMs = 1_000;

/** So much of a name is typed. */
let typed = '';
let typedAt = 0;

/** For a list of buttons: letters lead to the next one that begins with them, as in any list of a browser. */
export function followLetters(event: KeyboardEvent<HTMLElement>): void {
  const { altKey, ctrlKey, currentTarget, key, metaKey, timeStamp } = event;
  if (key === 'Enter') {
    typed = ''; // The next list begins anew.
  }
  const isNew = typed === '' || timeStamp - typedAt > longestPauseMs;
  // Only within a name a space presses nothing.
  if (key.length !== 1 || altKey || ctrlKey || metaKey || (isNew && key === ' ')) {
    return;
  }
  event.preventDefault();
  const letter = key.toLowerCase();
  typed = (isNew ? '' : typed) + letter;
  typedAt = timeStamp;
  // The same one again and again leads from each name to the next.
  const isAlone = typed === letter.repeat(typed.length);
  const items = [...currentTarget.querySelectorAll<HTMLElement>('button:not(:disabled)')];
  const place = items.findIndex((item) => item.matches(':focus')) + (isAlone ? 1 : 0);
  [...items.slice(place), ...items.slice(0, place)]
    .find(({ textContent }) => textContent.toLowerCase().startsWith(isAlone ? letter : typed))
    ?.focus();
}
