import { type RefObject, useEffect, useEffectEvent } from 'react';
import { startTimer } from '#/toolkit/timers';

/** One turn of a wheel is many events, and a read can fail at once. */
const pauseMs = 1_000;

/**
 * After a failure, who scrolls on with a finger, the wheel or a key asks again. Scrolling alone says nothing: a list
 * scrolls by itself too, whenever its end changes its height, and would ask with every frame.
 */
export function useRetryGestures(
  scroller: RefObject<HTMLElement | null>,
  hasFailed: boolean,
  retry: () => void,
): void {
  const onGesture = useEffectEvent(retry);
  useEffect(() => {
    if (!hasFailed) {
      return;
    }
    const listeners = new AbortController();
    const { signal } = listeners;
    const cancelTimer = startTimer(pauseMs, () => {
      for (const gesture of ['wheel', 'touchmove', 'keydown']) {
        scroller.current?.addEventListener(gesture, () => onGesture(), { signal, passive: true });
      }
    });
    return () => {
      cancelTimer();
      listeners.abort();
    };
  }, [scroller, hasFailed]);
}
