import { type RefObject, useEffect } from 'react';

/** As long as the buttons take no tap. */
const unreadMs = 500;
/**
 * Between the taps of a quick finger. Less than the time above: the first tap that a button takes then belongs to no others,
 * unless they go on.
 */
const quickMs = 400;
/** Whoever still taps by then has seen that it is something else. */
const seenMs = 2_000;

/**
 * Whoever was writing or tapping on a page when its sheet came hasn't read it yet: their keys press no button there, nor do
 * the taps that go on. A page can have people tap as fast as they can, and then ask for their money.
 */
export function useUnreadPresses(sheet: RefObject<HTMLElement | null>, isCovered: boolean): void {
  useEffect(() => {
    const element = sheet.current;
    if (isCovered || !element) {
      return;
    }
    const shownAt = performance.now();
    let lastTap = shownAt;
    let isTapping = true;
    const ending = new AbortController();
    const options = { capture: true, signal: ending.signal };
    const noteTap = () => {
      const now = performance.now();
      isTapping &&= now - lastTap < quickMs && now - shownAt < seenMs;
      lastTap = now;
    };
    const refuseTap = (event: MouseEvent) => {
      const isByPointer = event.detail > 0;
      if (isByPointer && isTapping) {
        event.preventDefault();
        event.stopPropagation();
      }
    };
    const refuseKey = (event: KeyboardEvent) => {
      const isUnread = event.repeat || performance.now() - shownAt < unreadMs;
      if (isUnread && (event.key === 'Enter' || event.key === ' ')) {
        event.preventDefault();
      }
    };
    window.addEventListener('pointerdown', noteTap, options);
    element.addEventListener('click', refuseTap, options);
    element.addEventListener('keydown', refuseKey, options);
    return () => ending.abort();
  }, [sheet, isCovered]);
}
