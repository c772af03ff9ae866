import type { Cancel } from '../cancel';

const controls = 'button, a, label, input, select';
/** Here a long touch chooses text, as everywhere. */
const texts = 'input, textarea, [contenteditable]';

/**
 * The browser takes a touch of more than half a second for a wish to see its menu, and makes no click of it. Some hands are
 * that slow: here it presses as any other does, unless what lies there does something else when it is held, and keeps the
 * menu away itself. Nor does it choose a word beside the button that it missed.
 */
export function countSlowPresses(): Cancel {
  let isDown = false;
  let isTouch = false;
  /** What a slow finger presses. */
  let held: Element | null = null;
  const press = (event: PointerEvent) => {
    const target = document.elementFromPoint(event.clientX, event.clientY);
    if (held && target?.closest(controls) === held) {
      click(target, event);
    }
    held = null;
  };

  const ending = new AbortController();
  const { signal } = ending;
  const onDown = ({ pointerType }: PointerEvent) => {
    isDown = true;
    isTouch = pointerType === 'touch';
    held = null;
  };
  window.addEventListener('pointerdown', onDown, { signal, capture: true });
  window.addEventListener(
    'contextmenu',
    (event) => {
      const { target, defaultPrevented } = event;
      if (isTouch && !defaultPrevented && target instanceof Element && !hasText(target)) {
        event.preventDefault();
        held = target.closest(controls);
        // Some systems wait with their menu until the finger is lifted.
        if (!isDown) {
          press(event as PointerEvent);
        }
      }
    },
    { signal },
  );
  const onUp = () => {
    isDown = false;
  };
  window.addEventListener('pointerup', onUp, { signal, capture: true });
  // Not for those who count the press themselves.
  window.addEventListener('pointerup', press, { signal });
  window.addEventListener(
    'selectstart',
    (event) => {
      const { target } = event;
      const element = target instanceof Element ? target : (target as Node).parentElement;
      if (isTouch && element && !hasText(element)) {
        event.preventDefault();
      }
    },
    { signal },
  );
  return () => ending.abort();
}

/** What the browser makes of a quick press that ends like this one. */
export function click(target: Element, { clientX, clientY, pointerId, pointerType }: PointerEvent): void {
  const press = { clientX, clientY, pointerId, pointerType, detail: 1 };
  target.dispatchEvent(new PointerEvent('click', { ...press, bubbles: true, cancelable: true }));
}

/** Whether somebody may want a part of it. */
function hasText(element: Element): boolean {
  return element.closest(texts) !== null || getComputedStyle(element).userSelect === 'text';
}
