import { type RefObject, useLayoutEffect } from 'react';

/**
 * Calls `measure` before the element is drawn, and again when one of its children changes its size, as they do when
 * the font arrives or the person's text size changes. `measure` must not change those sizes itself.
 */
export function useSizes<E extends HTMLElement>(
  element: RefObject<E | null>,
  measure: (element: E) => void,
): void {
  // After every render, as the children can be others then.
  useLayoutEffect(() => {
    const { current } = element;
    if (!current) {
      return;
    }
    const observer = new ResizeObserver(() => measure(current));
    for (const child of current.children) {
      observer.observe(child);
    }
    return () => observer.disconnect();
  });
}
