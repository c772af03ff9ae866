import { type RefObject, useLayoutEffect } from 'react';
import { opensKeyboard } from '#/toolkit/navigation/use_layer_focus';

/**
 * Keeps what an overlay covers, all else in its parent, out of reach. Touches end at the overlay; the keyboard and
 * screen readers would pass below it.
 */
export function useCovering(overlay: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const reachable = [...(overlay.current?.parentElement?.children ?? [])].filter(
      (element): element is HTMLElement =>
        element instanceof HTMLElement && element !== overlay.current && !element.inert,
    );
    const focused = document.activeElement;
    setInert(reachable, true);
    return () => {
      setInert(reachable, false);
      // It was taken from there, and nothing else has it.
      const isFree = document.activeElement === document.body;
      if (isFree && focused instanceof HTMLElement && !opensKeyboard(focused)) {
        focused.focus({ preventScroll: true });
      }
    };
  }, [overlay]);
}

function setInert(elements: readonly HTMLElement[], inert: boolean): void {
  for (const element of elements) {
    element.inert = inert;
  }
}
