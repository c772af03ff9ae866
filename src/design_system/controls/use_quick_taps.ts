import { type MouseEvent, type PointerEvent, useRef } from 'react';
import { dropFocus } from './drop_focus';

/** A second finger came before the first one was lifted. All buttons share the person's fingers. */
let areSeveralDown = false;

/**
 * For a button that is tapped in quick succession. Once two fingers are down the browser makes no click of either, so
 * who types with both thumbs would lose digits: then a finger counts when it is lifted.
 *
 *     <button type="button" {...useQuickTaps(press)}>
 */
export function useQuickTaps(onTap: () => void) {
  const finger = useRef<number | null>(null);
  return {
    // The page can be scrolled from here, and two thumbs at once are no zoom.
    style: { touchAction: 'pan-y' },
    onClick: onTap,
    onMouseDown: (event: MouseEvent) => {
      event.preventDefault(); // Nor does the button itself get the focus.
      dropFocus();
    },
    onPointerDown: ({ pointerId, isPrimary, currentTarget, target }: PointerEvent) => {
      areSeveralDown = !isPrimary;
      finger.current = pointerId;
      // Otherwise the browser wouldn't tell when the finger leaves the button.
      for (const element of [target, currentTarget]) {
        if (element instanceof Element && element.hasPointerCapture(pointerId)) {
          element.releasePointerCapture(pointerId);
        }
      }
    },
    onPointerLeave: () => {
      finger.current = null;
    },
    onPointerUp: (event: PointerEvent) => {
      if (areSeveralDown && finger.current === event.pointerId) {
        event.preventDefault(); // It needs no click any more.
        onTap();
      }
      finger.current = null;
    },
  };
}
