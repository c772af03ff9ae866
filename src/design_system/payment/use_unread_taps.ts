import { type RefObject, useEffect, useRef } from 'react';
import { pressTimes } from '#/toolkit/navigation/press_times';

/** Of taps at one place. Whoever types an amount and goes on from there has seen what they tap. */
const fingertip = 48;

/**
 * For a view with buttons by which money leaves. They come under the finger that called for them, and take no press before they
 * can have been read; nor do they after other `news`.
 *
 *     <div className={styles.buttons} {...useUnreadButtons()}>
 */
export function useUnreadButtons(news = false) {
  const view = useRef<HTMLDivElement>(null);
  useUnreadTaps(view, fingertip, news);
  return { ref: view, 'data-unread-buttons': true };
}

/**
 * Whoever was tapping when this view came hasn't read it yet: the taps that go on press nothing there. Nor do keys that go on after
 * `news`: they had the focus here before.
 * @param reach How far apart, in pixels, such taps can lie
 * @param news With another one, it has to be read anew
 */
export function useUnreadTaps(view: RefObject<HTMLElement | null>, reach: number, news: boolean): void {
  const wasThere = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the taps count anew with each news
  useEffect(() => {
    let shownAt = Number.POSITIVE_INFINITY;
    // From this frame on the buttons take no press for as long, and the first one that they take is read.
    const frame = requestAnimationFrame((time) => {
      shownAt = time;
    });
    let last = { at: Number.NEGATIVE_INFINITY, x: Number.NaN, y: Number.NaN };
    let isTapping = true;
    let isTyping = wasThere.current;
    let lastKey = Number.NEGATIVE_INFINITY;
    wasThere.current = true;
    const goesOn = (at: number, before: number) =>
      (at - shownAt < pressTimes.unread || at - before < pressTimes.slowReaction) &&
      at - shownAt < pressTimes.seen;
    const ending = new AbortController();
    const options = { capture: true, signal: ending.signal };
    // A busy phone hears of taps late, and of some at once: what counts is when the finger came.
    const noteTap = ({ clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
      const isElsewhere = Math.hypot(x - last.x, y - last.y) > reach;
      isTapping &&= goesOn(at, last.at) && !isElsewhere;
      last = { at, x, y };
    };
    // Also of a press that began before this view came.
    const noteEnd = ({ clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
      last = { at, x, y };
    };
    const refuseTap = (event: MouseEvent) => {
      const isByPointer = event.detail > 0;
      if (!isByPointer) {
        isTyping &&= goesOn(event.timeStamp, lastKey);
        lastKey = event.timeStamp;
      }
      if (isByPointer ? isTapping : isTyping) {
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
