import { type RefObject, useLayoutEffect, useRef } from 'react';
import { makeUpEarlyTabs } from './join_tab_ends';
import { usesRealKeys } from './real_keys';

/** Fields that open the on-screen keyboard. That of a web page does as long as somebody writes there. */
export const typesText =
  ':is(textarea, [contenteditable], input:not([type="checkbox"], [type="radio"])):not([aria-readonly="true"])';

/** Whether the on-screen keyboard comes when this gets the focus. Who types on real keys has none. */
export const opensKeyboard = (view: Element): boolean => view.matches(typesText) && !usesRealKeys();

/**
 * Moves the keyboard focus into a layer when it becomes the top one, and back to where it was in the layer below
 * afterwards. A text field doesn't get it back where that would open the on-screen keyboard again.
 */
export function useLayerFocus(layer: RefObject<HTMLElement | null>, isTop: boolean): void {
  const last = useRef<EventTarget | null>(null);
  const catchUp = useRef(() => {});

  useLayoutEffect(() => {
    const element = layer.current;
    let around: HTMLElement[] = [];
    /** A field that Enter has ended, say, doesn't want the focus back. */
    let given: EventTarget | null = null;
    /** A control that is gone or out of reach, maybe for a while, and what has the focus till then. */
    let lent: { readonly by: HTMLElement; readonly to: HTMLElement } | null = null;
    /** What Tab or a press leads to, while the field before it hears that it is left and may go. */
    let next: EventTarget | null = null;
    const remember = ({ target }: { target: EventTarget | null }) => {
      given = null;
      next = null;
      lent = lent?.to === target ? lent : null;
      last.current = target;
      around = [];
      for (let at = target; at instanceof HTMLElement; at = at.parentElement) {
        around.push(at);
      }
    };
    // What gives the focus up stays where it is; what is taken away doesn't.
    const isTaken = (target: Element) => target.matches(':disabled, [inert], [inert] *');
    const forget = ({ target, relatedTarget }: FocusEvent) => {
      given = target instanceof Element && isTaken(target) ? null : target;
      next = relatedTarget;
      setTimeout(() => {
        if (next) {
          next = null; // It has gone as well.
          follow([]);
        }
        if (target instanceof Element && target.isConnected && target === given && !isTaken(target)) {
          around = [];
          if (target.matches(typesText) && document.activeElement !== target) {
            last.current = null; // Who has ended a text doesn't go on with it.
          }
        }
      });
    };
    const follow = (changes: readonly MutationRecord[]) => {
      const [lost] = around;
      if (!element || !lost || (next instanceof Element && next.isConnected)) {
        return;
      }
      const { activeElement: focused } = document;
      const isCovered = element.closest('[inert]') !== null;
      if (lent && (focused === lent.to || (isCovered && last.current === lent.to))) {
        const back = lent.by.isConnected ? lent.by : standInFor(lent.by, element);
        if (back && isOpenIn(element, back)) {
          if (isCovered) {
            remember({ target: back });
          } else {
            back.focus({ preventScroll: true });
          }
          return;
        }
      }
      const isOutOfReach = !!lost.closest('[inert]');
      // What has become inert keeps the focus for another moment.
      const isFree = focused === document.body || (isOutOfReach && focused === lost);
      if (lost.isConnected && (isCovered || !isFree || !isOutOfReach)) {
        if (isFree && !isOutOfReach && lost !== given) {
          lost.focus({ preventScroll: true }); // A control that was disabled for a while.
        }
        return;
      }
      const heir = heirIn(element, around, changes);
      lent = { by: lent?.to === lost ? lent.by : lost, to: heir };
      remember({ target: heir }); // Whoever comes back from a layer above goes there.
      if (isFree && !isCovered) {
        heir.focus({ preventScroll: true });
        makeUpEarlyTabs(lost);
      }
    };
    const watch = new MutationObserver((changes) => {
      if (element) {
        renewName(element);
      }
      follow(changes);
    });
    catchUp.current = () => {
      if (around[0]?.isConnected === false) {
        follow(watch.takeRecords());
      }
    };
    if (element) {
      if (element.contains(document.activeElement)) {
        remember({ target: document.activeElement }); // A heading has taken it before anybody listened.
      }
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
    catchUp.current();
    const before = last.current;
    if (before instanceof HTMLElement && before !== element && !opensKeyboard(before)) {
      before.focus({ preventScroll: true });
    }
    if (!element.contains(document.activeElement)) {
      const first = element.querySelector<HTMLElement>('[data-takes-focus]') ?? element;
      if (first === element || !first.matches('h1, [aria-label]')) {
        nameAfterHeading(element); // Said with whatever in it has the focus.
      }
      first.focus({ preventScroll: true });
      if (document.activeElement !== first) {
        element.focus({ preventScroll: true }); // What a sensitive screen doesn't show yet takes no focus.
      }
      makeUpEarlyTabs();
    }
  }, [layer, isTop]);
}

/** What can take the focus where a control was lost; `around` holds that one and all that it stood in. */
function heirIn(
  layer: HTMLElement,
  around: readonly HTMLElement[],
  changes: readonly MutationRecord[],
): HTMLElement {
  const drawnAnew = standInFor(around[0], layer);
  if (drawnAnew) {
    return drawnAnew;
  }
  // Who empties a field with a button in it goes on to write there.
  const field = around.find((at) => at instanceof HTMLLabelElement)?.control;
  if (field && isOpenIn(layer, field) && !opensKeyboard(field)) {
    return field;
  }
  // What has no box of its own takes no focus.
  const place = around.findIndex((at) => isOpenIn(layer, at) && getComputedStyle(at).display !== 'contents');
  const row = around[place - 1];
  const { nextSibling, previousSibling } =
    changes.find(({ removedNodes }) => [...removedNodes].some((node) => node === row)) ?? {};
  const neighbour = [nextSibling, previousSibling].find(
    (other) => other instanceof HTMLLIElement && other.isConnected,
  );
  const heir = (neighbour as HTMLLIElement | undefined) ?? around[place];
  // What holds the whole page is called by the page's name.
  if (!heir || !layer.contains(heir) || heir === layer || (!neighbour && heir.querySelector('h1'))) {
    nameAfterHeading(layer);
    return layer;
  }
  if (!heir.hasAttribute('tabindex')) {
    heir.tabIndex = -1;
    heir.style.outline = 'none'; // Nothing to press: a ring around half a page tells nobody where they are.
  }
  return heir;
}

/** The same control, where the page around it was drawn anew. */
function standInFor(lost: HTMLElement | undefined, layer: HTMLElement): HTMLElement | undefined {
  const { key } = lost?.dataset ?? {};
  const nameOf = (control: HTMLElement | undefined) =>
    control?.dataset.name ?? control?.getAttribute('aria-label') ?? control?.textContent;
  return key === undefined || lost?.isConnected
    ? undefined
    : [...layer.querySelectorAll<HTMLElement>(`[data-key="${CSS.escape(key)}"]`)].find(
        (control) => nameOf(control) === nameOf(lost) && isOpenIn(layer, control),
      );
}

/** Whether it can be reached as soon as nothing lies above the layer. */
function isOpenIn(layer: HTMLElement, view: Element): boolean {
  const inert = view.closest('[inert]');
  return view.isConnected && (!inert || inert.contains(layer));
}

let lastName = 0;

/** A page can be drawn anew, and a step or branch of it gives way to another one. */
function renewName(layer: HTMLElement): void {
  const id = layer.getAttribute('aria-labelledby');
  const name = id && document.getElementById(id);
  if (id && !(name && isOpenIn(layer, name) && name.ariaCurrent !== 'false')) {
    layer.removeAttribute('aria-labelledby');
    nameAfterHeading(layer);
  }
}

/** So that a screen reader says which page has opened. */
function nameAfterHeading(layer: HTMLElement): void {
  const name = ['h1', '[aria-current="page"]']
    .flatMap((names) => [...layer.querySelectorAll(names)])
    .find((name) => isOpenIn(layer, name));
  if (name) {
    lastName += 1;
    name.id ||= `name_${lastName}`;
    layer.role = 'group';
    layer.setAttribute('aria-labelledby', name.id);
  }
}
