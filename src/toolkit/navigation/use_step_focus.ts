import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { coverLastPress } from './press_cover';

/**
 * For the heading of a step that takes the place of another one on the same page, or for all that the step shows. What
 * had the focus went with that step; this one is read out from its top, as a new page is. Nor does the second tap of a double
 * one press anything here.
 */
export function useStepFocus<E extends HTMLElement = HTMLHeadingElement>(): RefObject<E | null> {
  const heading = useRef<E>(null);
  useLayoutEffect(() => {
    if (document.activeElement?.contains(heading.current)) {
      heading.current?.focus({ preventScroll: true });
    }
  }, []);
  useEffect(coverLastPress, []);
  return heading;
}
