import { useEffect, useLayoutEffect, useRef } from 'react';
import { coverLastPress } from './press_cover';

/** For a page, a step of it or an overlay: the last press, or the second tap of a double one, presses nothing here. */
export function usePressCover(isInSight = true): void {
  const look = useRef(() => {});
  useLayoutEffect(() => {
    if (isInSight) {
      look.current = coverLastPress();
    }
  }, [isInSight]);
  useEffect(() => {
    if (isInSight) {
      queueMicrotask(look.current);
    }
  }, [isInSight]);
}
