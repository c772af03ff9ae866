import type { Cancel } from '../cancel';
import { startTimer } from '../timers';
import { pressTimes } from './press_times';
import { typesText } from './use_layer_focus';

export const controls = 'button, a, label, input, select';
/** A finger that moves further neither taps nor holds: it scrolls, or has thought better of it. */
export const largestMove = 18;
/** After a swipe over what doesn't scroll, such as a web page's picture, the browser takes a tap for a wish to stop it. */
const longestFlingMs = 2_000;

/** The fingers whose clicks were made here. */
const made = new Set<number>();

interface Finger {
  readonly id: number;
  readonly at: number;
  readonly x: number;
  readonly y: number;
  /** What it presses. */
  control: Element | null;
  /** Where that lay. */
  readonly place: Place;
  /** It presses nothing, because nobody can have read yet what lies there. */
  readonly isEarly: boolean;
  isAmongOthers: boolean;
  isHeld: boolean;
}

/**
 * The browser makes no click of a touch that lasts for more than half a second, which it takes for a wish to see its menu, nor
 * of any while another finger lies on the screen. Some hands do both: here they press as all others do, unless what they hold
 * does something else then, and keeps the menu away itself. Nor does a slow finger choose a word beside its button.
 */
export function makeMissedClicks(): Cancel {
  const fingers = new Map<number, Finger>();
  let lifted: Finger | null = null;
  let isTouch = false;
  /** When a finger last moved over what doesn't scroll. */
  let swipedAt = Number.NEGATIVE_INFINITY;
  /** What gets the focus of a text field when the finger is lifted. */
  let heir: HTMLElement | null = null;
  const ending = new AbortController();
  const { signal } = ending;
  const early = { signal, capture: true };

  const onDown = (event: PointerEvent) => {
    const { clientX: x, clientY: y, isPrimary, pointerId, target, timeStamp: at } = event;
    isTouch = event.pointerType === 'touch';
    made.delete(pointerId); // A mouse keeps its number.
    heir = null;
    if (isPrimary) {
      fingers.clear(); // Whatever became of the last ones.
    }
    for (const other of fingers.values()) {
      other.isAmongOthers = true;
    }
    const control = target instanceof Element ? target.closest(controls) : null;
    const place = restOf(control);
    const finger = { id: pointerId, at, x, y, control, place, isEarly: isCover(target) };
    fingers.set(pointerId, { ...finger, isAmongOthers: !isPrimary, isHeld: false });
  };
  const onEnd = ({ pointerId, type }: PointerEvent) => {
    lifted = fingers.get(pointerId) ?? null;
    fingers.delete(pointerId);
    if (type === 'pointercancel') {
      swipedAt = Number.NEGATIVE_INFINITY; // Now something scrolls, and a tap is to stop it.
    }
  };
  const tap = (target: Element, event: PointerEvent) => {
    const next = heir ?? target.closest<HTMLElement>(typesText);
    // Controls beside a text field leave it the focus.
    if (next && target.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))) {
      next.focus({ preventScroll: true });
    }
    click(target, event);
  };
  const hasMoved = ({ clientX, clientY }: PointerEvent, { x, y }: Finger) =>
    Math.hypot(clientX - x, clientY - y) > largestMove;
  const press = (event: PointerEvent, finger: Finger) => {
    const target = finger.control && meantBy(finger, document.elementFromPoint(finger.x, finger.y));
    if (target && !hasMoved(event, finger)) {
      // Of two that came down together one taps.
      for (const other of fingers.values()) {
        other.control = other.isAmongOthers ? null : other.control;
      }
      lifted = null; // It has pressed once.
      tap(target, event);
    }
  };
  const onUp = (event: PointerEvent) => {
    const finger = lifted;
    if (!finger) {
      return;
    }
    const isResting = finger.isAmongOthers && event.timeStamp - finger.at > pressTimes.slowestTap;
    const mayBeMissed = isTouch && event.timeStamp - swipedAt < longestFlingMs;
    if (isTouch && hasMoved(event, finger)) {
      swipedAt = event.timeStamp;
    }
    // Who counts such taps itself says so.
    if (isResting || event.defaultPrevented) {
      return;
    }
    if (finger.isAmongOthers || finger.isHeld) {
      press(event, finger);
    } else if (mayBeMissed) {
      startTimer(pressTimes.click, () => lifted === finger && press(event, finger));
    }
  };
  const onMenu = (event: PointerEvent) => {
    const { target, pointerType, defaultPrevented } = event;
    if (pointerType !== 'touch' || defaultPrevented || !(target instanceof Element) || hasText(target)) {
      return;
    }
    event.preventDefault();
    for (const finger of fingers.values()) {
      finger.isHeld = true;
    }
    // Some systems wait with their menu until the finger is lifted.
    if (fingers.size === 0 && lifted && !lifted.isAmongOthers) {
      press(event, lifted);
    }
  };
  // What is held takes the focus long before it is pressed. With that of a text field go the on-screen keyboard, whose room
  // moves all that is there, and what shows for this field alone.
  const onFocusOut = (event: FocusEvent) => {
    const { target, relatedTarget: next } = event;
    const isText = (view: EventTarget | null) => view instanceof HTMLElement && view.matches(typesText);
    if (!isTouch || !isText(target) || isText(next)) {
      return;
    }
    const successor = next instanceof HTMLElement ? next : null;
    const isHeld = ({ control, isEarly }: Finger) =>
      successor ? control !== null && successor.contains(control) : isEarly;
    if ([...fingers.values()].some(isHeld)) {
      event.stopImmediatePropagation();
      heir = successor;
      (target as HTMLElement).focus({ preventScroll: true });
    }
  };
  const onClick = (event: PointerEvent) => {
    const { defaultPrevented, isTrusted, pointerId, target } = event;
    if (!isTrusted) {
      return;
    }
    const finger = lifted?.id === pointerId ? lifted : null;
    lifted = finger ? null : lifted; // A label's click is followed by one of its own field.
    const meant = finger && isTouch && !defaultPrevented ? meantBy(finger, target as Element) : target;
    // Another browser may make it after all, and nothing is to be done twice.
    if (made.has(pointerId) || meant !== target) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
    if (meant instanceof Element && meant !== target) {
      tap(meant, event);
    }
  };
  const onSelect = (event: Event) => {
    const { target } = event;
    const element = target instanceof Element ? target : (target as Node).parentElement;
    if (isTouch && element && !hasText(element)) {
      event.preventDefault();
    }
  };
  window.addEventListener('pointerdown', onDown, early);
  window.addEventListener('pointerup', onEnd, early);
  window.addEventListener('pointercancel', onEnd, early);
  window.addEventListener('focusout', onFocusOut, early);
  window.addEventListener('click', onClick, early);
  window.addEventListener('pointerup', onUp, { signal });
  window.addEventListener('contextmenu', onMenu, { signal });
  window.addEventListener('selectstart', onSelect, { signal });
  return () => ending.abort();
}

/** Also when the page was drawn anew below the finger, as the home is once its wallet is open. */
export function isSameControl(control: Element | null, now: Element | null): boolean {
  const key = control?.getAttribute('data-key');
  return control !== null && (control === now || (!!key && key === now?.getAttribute('data-key')));
}

/** What a finger means that was lifted above `target`. What it had pressed can have given way, as payments do to a new one. */
function meantBy({ control, place }: Finger, target: Element | null): Element | null {
  if (!target || isCover(target)) {
    return null;
  }
  const { x, y } = restOf(control);
  const isWhereItWas = x === place.x && y === place.y;
  if (!control || isWhereItWas || control.contains(target)) {
    return target;
  }
  // Its neighbours in a list can have the same key.
  if (control.checkVisibility() && !control.closest('[inert]')) {
    return control;
  }
  return isSameControl(control, target.closest(controls)) ? target : null;
}

/** Where it lies on the screen once no motion goes on. */
function restOf(control: Element | null): Place {
  let { x, y } = placeOf(control);
  for (let part = control?.parentElement; part; part = part.parentElement) {
    x -= part.scrollLeft;
    y -= part.scrollTop;
  }
  return { x, y };
}

export interface Place {
  readonly x: number;
  readonly y: number;
}

/** On the page as it is laid out: neither scrolling nor a motion changes it. */
export function placeOf(element: Element | null): Place {
  let [x, y] = [0, 0];
  for (let part = element; part instanceof HTMLElement; part = part.offsetParent) {
    x += part.offsetLeft;
    y += part.offsetTop;
  }
  return { x, y };
}

/** What lies there so that nothing can be pressed for a moment. */
export const isCover = (target: EventTarget | null) =>
  target instanceof Element && target.matches('[data-covers]');

/** What the browser makes of a quick press that ends like this one. */
export function click(target: Element, { clientX, clientY, pointerId, pointerType }: PointerEvent): void {
  made.add(pointerId);
  const press = { clientX, clientY, pointerId, pointerType, detail: 1 };
  target.dispatchEvent(new PointerEvent('click', { ...press, bubbles: true, cancelable: true }));
}

/** Whether somebody may want a part of it. */
function hasText(element: Element): boolean {
  return element.closest(':read-write') !== null || getComputedStyle(element).userSelect === 'text';
}
