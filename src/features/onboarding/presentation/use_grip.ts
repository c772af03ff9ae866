import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { largestMove } from '#/toolkit/navigation/missed_clicks';
import { holdTime } from '#/toolkit/navigation/press_cover';
import { startTimer } from '#/toolkit/timers';

/** So much sooner than a long press counts: the drag begins when the cards are folded. */
const lead = 10;

/**
 * Folds open cards under a finger that holds still, so that the drag which follows moves closed ones. While it lasts
 * the answer is true, and nothing may take its time to fold.
 */
export function useGrip(hasOpenCards: boolean, fold: () => void) {
  const [isGripped, setGripped] = useState(false);
  const stop = useRef<() => void>(() => {});
  useEffect(() => () => stop.current(), []);

  const onPointerDown = ({ isPrimary, button, clientX, clientY }: PointerEvent) => {
    if (!hasOpenCards || !isPrimary || button !== 0) {
      return;
    }
    stop.current();
    const ending = new AbortController();
    const { signal } = ending;
    const cancelTimer = startTimer(holdTime() - lead, () =>
      flushSync(() => {
        setGripped(true);
        fold();
      }),
    );
    stop.current = () => {
      ending.abort();
      cancelTimer();
    };
    const end = () => {
      stop.current();
      setGripped(false);
    };
    const onMove = (move: globalThis.PointerEvent) => {
      if (Math.hypot(move.clientX - clientX, move.clientY - clientY) > largestMove) {
        cancelTimer();
      }
    };
    addEventListener('pointermove', onMove, { signal });
    addEventListener('pointerup', end, { signal });
    addEventListener('pointercancel', end, { signal });
  };
  return { isGripped, onPointerDown };
}
