import { type RefObject, useEffect } from 'react';
import { pressTimes } from '#/toolkit/navigation/press_times';

/**
 * Whoever was tapping when this view came hasn't read it yet: the taps that go on press nothing there.
 * @param reach How far apart, in pixels, such taps can lie
 * @param news With another one, it has to be read anew
 */
export function useUnreadTaps(view: RefObject<HTMLElement | null>, reach: number, news: boolean): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the taps count anew with each news
  useEffect(() => {
    let shownAt = Number.POSITIVE_INFINITY;
    // From this frame on the buttons take no press for as long, and the first one that they take is read.
    const frame = requestAnimationFrame((time) => {
      shownAt = time;
    });
    let last = { at: Number.NEGATIVE_INFINITY, x: Number.NaN, y: Number.NaN };
    let isTapping = true;
    const ending = new AbortController();
    const options = { capture: true, signal: ending.signal };
    // A busy phone hears of taps late, and of some at once: what counts is when the finger came.
    const noteTap = ({ clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
      const isSoon = at - shownAt < pressTimes.unread || at - last.at < pressTimes.slowReaction;
      const isElsewhere = Math.hypot(x - last.x, y - last.y) > reach;
      isTapping &&= isSoon && at - shownAt < pressTimes.seen && !isElsewhere;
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
