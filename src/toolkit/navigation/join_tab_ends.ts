import type { Cancel } from '../cancel';

const controls = 'a, button, input, select, textarea, [tabindex]';
/** A Tab of longer ago wasn't meant for the page that comes now. */
const longestWaitMs = 1_000;

const edges = new Set<Element>();
interface EarlyTab {
  readonly at: number;
  /** The only control of a page whose others were still to come. */
  readonly from: EventTarget | null;
}

/** When Tab was pressed while there was nothing to go to. */
let early: readonly EarlyTab[] = [];

/**
 * Lets Tab go round, from the last control to the first one and back. Beyond them it would leave the window, as if somebody had
 * turned to another one: what is secret hides then, and leaves the browser no control with which it could come back.
 */
export function joinTabEnds(): Cancel {
  const [start, end] = [document.createElement('span'), document.createElement('span')];
  let isWaiting = false;
  /** A field that somebody has left for nothing else. Browsers forget that place when a script has changed its text. */
  let left: HTMLElement | null = null;
  const ending = new AbortController();
  const noteLeft = ({ target, relatedTarget }: FocusEvent) => {
    left = relatedTarget === null && target instanceof HTMLElement ? target : null;
  };
  window.addEventListener('focusout', noteLeft, { signal: ending.signal });
  for (const edge of [start, end]) {
    edge.tabIndex = 0;
    edge.style.position = 'fixed';
    edges.add(edge);
    edge.addEventListener('focus', ({ relatedTarget }) => {
      if (isWaiting) {
        return;
      }
      // Who comes from the window's own menu goes on beside it.
      const isFirstNext = (edge === start) === (relatedTarget === null);
      const place = relatedTarget === null ? left : null;
      const next = (place && besideOf(place, isFirstNext)) ?? endFor(isFirstNext, relatedTarget);
      const from = next && next === relatedTarget && edge === end ? next : null;
      if (!next || from) {
        early = [...early, { at: performance.now(), from }];
      }
      if (next) {
        next.focus();
        return;
      }
      isWaiting = true;
      start.focus(); // From here the next Tab stays in the window, too.
      start.blur();
      isWaiting = false;
      // A sheet that holds nothing but text keeps the keys.
      if (relatedTarget instanceof HTMLElement && !relatedTarget.closest('[inert]')) {
        relatedTarget.focus({ preventScroll: true });
      }
    });
  }
  document.body.prepend(start);
  document.body.append(end);
  return () => {
    ending.abort();
    for (const edge of [start, end]) {
      edges.delete(edge);
      edge.remove();
    }
  };
}

/**
 * For a page that has just taken the keys, or the rest of it, with which `lone` was drawn anew: whoever knows it by heart has
 * pressed Tab before it was there.
 */
export function makeUpEarlyTabs(lone: Element | null = null): void {
  const { length: steps } = early.filter(
    ({ at, from }) => from === lone && performance.now() - at < longestWaitMs,
  );
  early = [];
  const { activeElement: first } = document;
  if (steps > 0 && first) {
    const isNext = (control: Element) =>
      first.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING;
    reachable().filter(isNext)[steps - 1]?.focus();
  }
}

/** Where a style shows the controls in another order, the last one may be the first of the page. */
function endFor(isFirst: boolean, from: EventTarget | null): HTMLElement | undefined {
  const controls = reachable();
  const [end, other] = isFirst ? [controls.at(0), controls.at(-1)] : [controls.at(-1), controls.at(0)];
  return end === from ? other : end;
}

/** What Tab leads to from there, or Shift+Tab. */
function besideOf(place: HTMLElement, isNext: boolean): HTMLElement | undefined {
  const controls = reachable();
  const index = controls.indexOf(place);
  return index < 0 ? undefined : controls[index + (isNext ? 1 : -1)];
}

function reachable(): readonly HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(controls)].filter(
    (control) =>
      !edges.has(control) &&
      control.tabIndex >= 0 &&
      !control.matches(':disabled, [inert], [inert] *') &&
      control.checkVisibility({ visibilityProperty: true }),
  );
}
