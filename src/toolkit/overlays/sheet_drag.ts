import type { Cancel } from '../cancel';
import { DragGesture, type DragTarget, type Scroller } from './drag_gesture';

/** A mouse scrolls by its wheel and marks text, so it drags a sheet only by the edge where the handle is. */
const mouseEdgePx = 48;
/** Who clicks while the mouse still moves doesn't drag yet. */
const clickSlopPx = 12;

interface SheetDragOptions {
  /** A mouse drags wherever a finger does. */
  readonly wholeByMouse?: boolean;
}

/** Lets a finger, or a mouse at its upper edge, drag a sheet. */
export function listenForSheetDrag(
  sheet: HTMLElement,
  target: DragTarget,
  { wholeByMouse = false }: SheetDragOptions = {},
): Cancel {
  let gesture: DragGesture | null = null;
  let mouseDownY = 0;
  const listeners = new AbortController();
  const { signal } = listeners;

  const end = (event: Event) => {
    gesture?.end(event.timeStamp);
    gesture = null;
  };

  sheet.addEventListener(
    'touchstart',
    (event) => {
      end(event);
      const [touch, second] = event.touches;
      if (touch && !second) {
        gesture = new DragGesture(target, scrollerUnder(event.target, sheet), touch.clientX, touch.clientY);
      }
    },
    { signal, passive: true },
  );
  sheet.addEventListener(
    'touchmove',
    (event) => {
      if (event.defaultPrevented) {
        end(event); // Something in the sheet is dragged by itself, such as a row to another place.
      }
      const [touch] = event.touches;
      const { timeStamp, cancelable } = event;
      if (touch && gesture?.follow(touch.clientX, touch.clientY, timeStamp, !cancelable) && cancelable) {
        event.preventDefault();
      }
    },
    { signal, passive: false },
  );
  sheet.addEventListener('touchend', end, { signal });
  sheet.addEventListener('touchcancel', end, { signal });

  const forMouse = (handle: (event: PointerEvent) => void) => (event: PointerEvent) => {
    if (event.pointerType === 'mouse') {
      handle(event);
    }
  };
  const onDown = forMouse((event) => {
    const { top } = sheet.getBoundingClientRect();
    const isAtEdge = event.clientY - top < mouseEdgePx;
    mouseDownY = event.clientY;
    if (event.button === 0 && (isAtEdge || wholeByMouse)) {
      const scroller = isAtEdge ? nothingScrolls : scrollerUnder(event.target, sheet);
      gesture = new DragGesture(target, scroller, event.clientX, event.clientY);
    }
  });
  const onMove = forMouse((event) => {
    if (isHeldInside(event, sheet)) {
      end(event);
    }
    const isDragged = gesture?.follow(event.clientX, event.clientY, event.timeStamp, false);
    if (isDragged && Math.abs(event.clientY - mouseDownY) > clickSlopPx) {
      sheet.setPointerCapture(event.pointerId);
      getSelection()?.removeAllRanges(); // The same mouse marks what it moves over.
    }
  });
  sheet.addEventListener('pointerdown', onDown, { signal });
  sheet.addEventListener('pointermove', onMove, { signal });
  sheet.addEventListener('pointerup', forMouse(end), { signal });
  sheet.addEventListener('pointercancel', forMouse(end), { signal });
  return () => listeners.abort();
}

/** The same for a mouse. */
function isHeldInside({ target, pointerId }: PointerEvent, sheet: HTMLElement): boolean {
  return target !== sheet && target instanceof Element && target.hasPointerCapture(pointerId);
}

const nothingScrolls: Scroller = { isAtTop: true, lock: () => {} };

/** All that scrolls up and down between the touched element and the sheet, as one. */
function scrollerUnder(touched: EventTarget | null, sheet: HTMLElement): Scroller {
  const scrollers: HTMLElement[] = [];
  let element = touched instanceof Element ? touched : null;
  while (element && element !== sheet) {
    if (element instanceof HTMLElement && element.scrollHeight > element.clientHeight) {
      if (/auto|scroll/.test(getComputedStyle(element).overflowY)) {
        scrollers.push(element);
      }
    }
    element = element.parentElement;
  }
  return {
    get isAtTop() {
      return scrollers.every(({ scrollTop }) => scrollTop <= 0);
    },
    lock(isLocked) {
      for (const scroller of scrollers) {
        scroller.style.overflowY = isLocked ? 'hidden' : '';
      }
    },
  };
}
