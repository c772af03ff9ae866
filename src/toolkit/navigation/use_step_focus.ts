import { type RefObject, useLayoutEffect, useRef } from 'react';
import { usePressCover } from './use_press_cover';

/**
 * For the heading of a step that takes the place of another one on the same page, or for all that the step shows. What
 * had the focus went with that step; this one is read out from its top, as a new page is. Nor does the second tap of a double
 * one press anything here.
 */
export function useStepFocus<E extends HTMLElement = HTMLHeadingElement>(): RefObject<E | null> {
  const heading = useRef<E>(null);
  useLayoutEffect(() => {
    const { current: top } = heading;
    // What has just come needs no ring around it. Where Tab leads back to it, people have to see that.
    top?.addEventListener('blur', () => top.setAttribute('data-was-left', ''), { once: true });
    if (document.activeElement?.contains(top)) {
      top?.focus({ preventScroll: true });
    }
  }, []);
  usePressCover();
  return heading;
}
