import { type RefObject, useLayoutEffect, useRef } from 'react';

/**
 * For the heading of a step that takes the place of another one on the same page, or for all that the step shows. What
 * had the focus went with that step; this one is read out from its top, as a new page is.
 */
export function useStepFocus<E extends HTMLElement = HTMLHeadingElement>(): RefObject<E | null> {
  const heading = useRef<E>(null);
  useLayoutEffect(() => {
    if (document.activeElement?.contains(heading.current)) {
      heading.current?.focus({ preventScroll: true });
    }
  }, []);
  return heading;
}
