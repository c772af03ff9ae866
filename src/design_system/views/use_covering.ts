import { type RefObject, useLayoutEffect } from 'react';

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
    setInert(reachable, true);
    return () => setInert(reachable, false);
  }, [overlay]);
}

function setInert(elements: readonly HTMLElement[], inert: boolean): void {
  for (const element of elements) {
    element.inert = inert;
  }
}
