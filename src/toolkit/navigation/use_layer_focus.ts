import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Fields that open the on-screen keyboard. */
export const typesText = 'textarea, [contenteditable], input:not([type="checkbox"], [type="radio"])';

/**
 * Moves the keyboard focus into a layer when it becomes the top one, and back to where it was in the layer below
 * afterwards. A text field doesn't get it back: that would open the on-screen keyboard again.
 */
export function useLayerFocus(layer: RefObject<HTMLElement | null>, isTop: boolean): void {
  const last = useRef<EventTarget | null>(null);

  useLayoutEffect(() => {
    const element = layer.current;
    const remember = (event: FocusEvent) => {
      last.current = event.target;
    };
    element?.addEventListener('focusin', remember);
    return () => element?.removeEventListener('focusin', remember);
  }, [layer]);

  useLayoutEffect(() => {
    const element = layer.current;
    if (!isTop || !element || element.contains(document.activeElement)) {
      return;
    }
    const before = last.current;
    if (before instanceof HTMLElement && before.isConnected && !before.matches(typesText)) {
      before.focus({ preventScroll: true });
    }
    if (!element.contains(document.activeElement)) {
      const first = element.querySelector<HTMLElement>('[data-takes-focus]') ?? element;
      first.focus({ preventScroll: true });
    }
  }, [layer, isTop]);
}
