import type { KeyboardEvent } from 'react';

/** For the keys that lead through a list of buttons: to its ends, and with the arrows from one to the next, and round. */
export function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')];
  const current = items.findIndex((item) => item.matches(':focus'));
  const places: Readonly<Record<string, number>> = {
    // From the list itself the arrow down leads to the first item, the arrow up to the last.
    ArrowDown: (current + 1) % items.length,
    ArrowUp: Math.max(current - 1, -1),
    Home: 0,
    End: -1,
  };
  const next = places[event.key];
  if (next !== undefined) {
    event.preventDefault();
    items.at(next)?.focus();
  }
}
