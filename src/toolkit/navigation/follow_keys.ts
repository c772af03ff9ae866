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
    } else if (scrolls.test(event.key) && !isTaken && focused) {
      const scroller = scrollerFor(focused, event.key);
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

/** What the key is to scroll where the browser scrolls nothing. */
function scrollerFor(focused: Element, key: string): Element | undefined {
  if (focused.matches('body, [tabindex="-1"]')) {
    return mainScroller(focused);
  }
  // A space presses a button.
  if (!focused.matches('a, button') || key === ' ') {
    return undefined;
  }
  for (let around: Element | null = focused; around; around = around.parentElement) {
    if (doesScroll(around)) {
      return undefined;
    }
  }
  // It stands beside all that scrolls, as the way back does.
  return mainScroller(focused.closest('[data-route]') ?? document.body);
}

/** The largest that can be reached. */
function mainScroller(around: Element): Element | undefined {
  const areaOf = ({ clientWidth, clientHeight }: Element) => clientWidth * clientHeight;
  return [...around.querySelectorAll('*')]
    .filter((element) => doesScroll(element) && !element.closest('[inert]') && element.checkVisibility())
    .toSorted((a, b) => areaOf(b) - areaOf(a))[0];
}

const doesScroll = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY);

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
