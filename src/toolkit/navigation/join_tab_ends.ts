import type { Cancel } from '../cancel';

const controls = 'a, button, input, select, textarea, [tabindex]';

/**
 * Lets Tab go round, from the last control to the first one and back. Beyond them it would leave the window, as if somebody had
 * turned to another one: what is secret hides then, and leaves the browser no control with which it could come back.
 */
export function joinTabEnds(): Cancel {
  const start = document.createElement('span');
  const end = document.createElement('span');
  const isReachable = (control: HTMLElement) =>
    control !== start &&
    control !== end &&
    control.tabIndex >= 0 &&
    !control.matches(':disabled, [inert], [inert] *') &&
    control.checkVisibility({ visibilityProperty: true });
  for (const edge of [start, end]) {
    edge.tabIndex = 0;
    edge.style.position = 'fixed';
    edge.addEventListener('focus', ({ relatedTarget }) => {
      const all = [...document.querySelectorAll<HTMLElement>(controls)];
      // Who comes from the window's own menu goes on beside it.
      const isFirstNext = (edge === start) === (relatedTarget === null);
      const next = isFirstNext ? all.find(isReachable) : all.findLast(isReachable);
      if (next) {
        next.focus();
      } else {
        edge.blur();
      }
    });
  }
  document.body.prepend(start);
  document.body.append(end);
  return () => {
    start.remove();
    end.remove();
  };
}
