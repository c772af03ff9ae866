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
    let around: HTMLElement[] = [];
    /** A field that Enter has ended, say, doesn't want the focus back. */
    let given: EventTarget | null = null;
    const remember = (event: FocusEvent) => {
      given = null;
      last.current = event.target;
      around = event.composedPath().filter((at) => at instanceof HTMLElement);
    };
    // What gives the focus up stays where it is; what is taken away doesn't.
    const forget = ({ target }: FocusEvent) => {
      given = target instanceof Element && target.matches(':disabled') ? null : target;
      setTimeout(() => {
        if (
          target instanceof Element &&
          target.isConnected &&
          target === around[0] &&
          !target.matches(':disabled')
        ) {
          around = [];
        }
      });
    };
    const watch = new MutationObserver(() => {
      const [lost] = around;
      const focused = document.activeElement;
      // What has become inert keeps the focus for another moment.
      const isOutOfReach = !!lost?.closest('[inert]');
      if (!element || !lost || (focused !== document.body && !(isOutOfReach && focused === lost))) {
        return;
      }
      if (lost.isConnected && !isOutOfReach) {
        if (lost !== given) {
          lost.focus({ preventScroll: true }); // A control that was disabled for a while.
        }
        return;
      }
      const place = around.find((at) => at.isConnected && !at.closest('[inert]') && element.contains(at));
      around = [];
      if (place && !element.inert) {
        // What holds the whole page is called by the page's name.
        const target = place.querySelector('h1') ? element : place;
        if (target === element) {
          nameAfterHeading(element);
        } else if (!target.hasAttribute('tabindex')) {
          target.tabIndex = -1;
          target.style.outline = 'none'; // Nothing to press: a ring around half a page tells nobody where they are.
        }
        target.focus({ preventScroll: true });
      }
    });
    if (element) {
      element.addEventListener('focusin', remember);
      element.addEventListener('focusout', forget);
      watch.observe(element, { childList: true, subtree: true, attributeFilter: ['disabled', 'inert'] });
    }
    return () => {
      element?.removeEventListener('focusin', remember);
      element?.removeEventListener('focusout', forget);
      watch.disconnect();
    };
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
      if (first === element) {
        nameAfterHeading(element);
      }
      first.focus({ preventScroll: true });
    }
  }, [layer, isTop]);
}

/** So that a screen reader says which page has opened. */
function nameAfterHeading(layer: HTMLElement): void {
  const seen = ':not([inert] *)';
  const name =
    layer.querySelector(`h1${seen}`)?.textContent ??
    layer.querySelector(`[aria-current="page"]${seen}`)?.ariaLabel;
  if (name) {
    layer.role = 'group';
    layer.ariaLabel = name;
  }
}
