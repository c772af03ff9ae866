import type { KeyboardEvent } from 'react';

/** For the arrow keys in a list of buttons: from one to the next, and round. */
export function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (step === undefined) {
    return;
  }
  event.preventDefault();
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')];
  const current = items.findIndex((item) => item.matches(':focus'));
  // From the list itself the arrow down leads to the first item, the arrow up to the last.
  const next = current < 0 && step < 0 ? -1 : (current + step) % items.length;
  items.at(next)?.focus();
}
