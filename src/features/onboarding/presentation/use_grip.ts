import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { largestMove } from '#/toolkit/navigation/missed_clicks';
import { pressTimes } from '#/toolkit/navigation/press_times';
import { startTimer } from '#/toolkit/timers';

/**
 * Just before a long press counts, so that the drag begins when the cards are folded. A slow tap ends sooner, and still finds
 * below it what it was meant for.
 */
const gripMs = pressTimes.hold - 10;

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
    const cancelTimer = startTimer(gripMs, () =>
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
