import type { Cancel } from '../cancel';

/** Both as browsers have it. */
const lineHeight = 40;
const shareOfPage = 0.875;
export const scrolls = /^(Arrow(Up|Down)|Page(Up|Down)|Home|End| )$/;

/**
 * Keeps in sight what people look for with keys. Browsers take a control at the side for seen as soon as a part of it shows,
 * and scroll only what is around the focus, which a new page or sheet has as a whole.
 */
export function followKeys(): Cancel {
  const ending = new AbortController();
  const onKeyDown = (event: KeyboardEvent) => {
    const { activeElement: focused } = document;
    const isTaken = event.defaultPrevented || event.ctrlKey || event.metaKey || event.altKey;
    if (event.key === 'Tab') {
      requestAnimationFrame(() =>
        document.activeElement?.scrollIntoView({ block: 'nearest', inline: 'nearest' }),
      );
    } else if (scrolls.test(event.key) && !isTaken && focused?.matches('body, [tabindex="-1"]')) {
      const scroller = mainScroller(focused);
      const way = scroller && wayOf(event, scroller);
      if (way) {
        event.preventDefault();
        scroller.scrollBy({ top: way, behavior: 'smooth' });
      }
    }
  };
  window.addEventListener('keydown', onKeyDown, { signal: ending.signal });
  return () => ending.abort();
}

/** The largest that can be reached. */
function mainScroller(around: Element): Element | undefined {
  const areaOf = ({ clientWidth, clientHeight }: Element) => clientWidth * clientHeight;
  return [...around.querySelectorAll('*')]
    .filter(
      (element) =>
        element.scrollHeight > element.clientHeight &&
        /auto|scroll/.test(getComputedStyle(element).overflowY) &&
        !element.closest('[inert]') &&
        element.checkVisibility(),
    )
    .toSorted((a, b) => areaOf(b) - areaOf(a))[0];
}

function wayOf(
  { key, shiftKey }: KeyboardEvent,
  { clientHeight, scrollHeight }: Element,
): number | undefined {
  const page = clientHeight * shareOfPage;
  const ways: Readonly<Record<string, number>> = {
    ArrowUp: -lineHeight,
    ArrowDown: lineHeight,
    PageUp: -page,
    PageDown: page,
    ' ': shiftKey ? -page : page,
    Home: -scrollHeight,
    End: scrollHeight,
  };
  return ways[key];
}
