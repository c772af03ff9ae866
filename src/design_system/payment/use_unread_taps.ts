import { type RefObject, useEffect } from 'react';

/**
 * From the end of a tap to the next one, of somebody who taps on. Less than the time in which new buttons take no tap: the first
 * one that they take then belongs to no others, unless they go on.
 */
const quickMs = 400;
/** Whoever still taps by then has seen that it is something else. */
const seenMs = 2_000;

/**
 * Whoever was tapping when this view came hasn't read it yet: the taps that go on press nothing there.
 * @param reach How far apart, in pixels, such taps can lie
 * @param news With another one, it has to be read anew
 */
export function useUnreadTaps(view: RefObject<HTMLElement | null>, reach: number, news: boolean): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the taps count anew with each news
  useEffect(() => {
    let shownAt = Number.POSITIVE_INFINITY;
    const frame = requestAnimationFrame(() => {
      shownAt = performance.now();
    });
    let last = { at: 0, x: Number.NaN, y: Number.NaN };
    let isTapping = true;
    const ending = new AbortController();
    const options = { capture: true, signal: ending.signal };
    // A busy phone hears of taps late, and of some at once: what counts is when the finger came.
    const noteTap = ({ clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
      const isQuick = at - Math.max(last.at, shownAt) < quickMs;
      const isElsewhere = Math.hypot(x - last.x, y - last.y) > reach;
      isTapping &&= isQuick && at - shownAt < seenMs && !isElsewhere;
      last = { at, x, y };
    };
    // Also of a press that began before this view came.
    const noteEnd = ({ clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
      last = { at, x, y };
    };
    const refuseTap = (event: MouseEvent) => {
      const isByPointer = event.detail > 0;
      if (isByPointer && isTapping) {
        event.preventDefault();
        event.stopPropagation();
      }
    };
    window.addEventListener('pointerdown', noteTap, options);
    window.addEventListener('pointerup', noteEnd, options);
    view.current?.addEventListener('click', refuseTap, options);
    return () => {
      cancelAnimationFrame(frame);
      ending.abort();
    };
  }, [view, reach, news]);
}
