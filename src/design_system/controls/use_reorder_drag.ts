import { type PointerEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { Cancel } from '#/toolkit/cancel';
import { largestMove } from '#/toolkit/navigation/missed_clicks';
import { holdTime } from '#/toolkit/navigation/press_cover';
import { startTimer } from '#/toolkit/timers';
import type { Box, Offset, ReorderLayout } from './reorder';

/** An item that was lifted out of its list. */
export interface Drag {
  readonly from: number;
  /** Where it would lie if it were let go now. */
  readonly to: number;
  /** Where the items lay before. */
  readonly boxes: readonly Box[];
  readonly isHeld: boolean;
}

interface Hold {
  readonly lastedMs: number;
  readonly end: globalThis.PointerEvent;
}

interface DragOptions {
  readonly layout: ReorderLayout;
  onLift(): void;
  /** It was held and let go in its place. */
  onHold(index: number, press: Hold): void;
  /** Hears where the item comes to rest. */
  onDrop(from: number, to: number): void;
}

/** As in the style sheet. */
const settleMs = 200;
/** Near its ends the list scrolls, the faster the nearer. */
const scrollZone = 96;
const fastestScroll = 12;

/**
 * Lifts an item of the list when its `[data-drag-handle]` is held, and moves it with the finger: `--drag-offset` says
 * how far.
 */
export function useReorderDrag(
  list: RefObject<HTMLElement | null>,
  { layout, onLift, onHold, onDrop }: DragOptions,
) {
  const [drag, setDrag] = useState<Drag | null>(null);
  const stop = useRef<Cancel>(() => {});
  useEffect(() => () => stop.current(), []);
  useScrollLock(list, drag !== null);

  function onPointerDown(event: PointerEvent): void {
    const { target, isPrimary, button, clientX, clientY, pointerId, timeStamp } = event;
    const element = list.current;
    const handle = target instanceof Element && target.closest('[data-drag-handle]');
    if (!element || !handle || !isPrimary || button !== 0 || drag) {
      return;
    }
    const ending = new AbortController();
    const pointer = { x: clientX, y: clientY };
    let lifted: LiftedItem | null = null;
    const cancelTimer = startTimer(holdTime(), () => {
      lifted = new LiftedItem(element, handle, { pointer, layout, onChange: setDrag });
      element.setPointerCapture(pointerId);
      onLift();
    });
    stop.current = () => {
      ending.abort();
      cancelTimer();
      lifted?.release();
    };
    /** Without a drop the browser has taken the finger for something else. */
    const end = (drop: globalThis.PointerEvent | null) => {
      stop.current();
      if (lifted) {
        // A list that has moved below a finger that holds still orders nothing.
        const { from, to } = lifted.settle(drop !== null && lifted.wasDragged);
        const hold = lifted.wasDragged ? null : drop;
        stop.current = startTimer(settleMs, () => {
          // In one frame, or the items would jump.
          flushSync(() => {
            setDrag(null);
            if (from !== to) {
              onDrop(from, to);
            }
          });
          // Not sooner: the finger's click would hit what this opens.
          if (hold) {
            onHold(from, { lastedMs: hold.timeStamp - timeStamp, end: hold });
          }
        });
      }
    };
    const { signal } = ending;
    addEventListener('pointerup', end, { signal });
    addEventListener('pointercancel', () => end(null), { signal });
    addEventListener(
      'pointermove',
      (move) => {
        pointer.x = move.clientX;
        pointer.y = move.clientY;
        if (!lifted && Math.hypot(move.clientX - clientX, move.clientY - clientY) > largestMove) {
          stop.current();
        }
      },
      { signal },
    );
  }
  return { drag, onPointerDown };
}

interface LiftParts {
  /** Where the finger is at any time. */
  readonly pointer: Offset;
  readonly layout: ReorderLayout;
  readonly onChange: (drag: Drag) => void;
}

/** Follows the pointer frame by frame, also while the list scrolls below it. */
class LiftedItem {
  readonly #list: HTMLElement;
  readonly #parts: LiftParts;
  readonly #boxes: readonly Box[];
  readonly #from: number;
  readonly #start: Offset;
  /** Where in the list it was taken. */
  readonly #grip: Offset;
  #to: number;
  #frame = 0;
  #wasDragged = false;

  constructor(list: HTMLElement, handle: Element, parts: LiftParts) {
    this.#list = list;
    this.#parts = parts;
    const items = [...list.children];
    const corner = this.#corner;
    this.#boxes = items.map((item) => {
      const { left, top, width, height } = item.getBoundingClientRect();
      return { left: left - corner.x, top: top - corner.y, width, height };
    });
    this.#from = items.findIndex((item) => item.contains(handle));
    this.#to = this.#from;
    const { x, y } = parts.pointer;
    this.#start = { x, y };
    // The item may have moved away from the finger since it was touched.
    const { left, right, top, bottom } = handle.getBoundingClientRect();
    this.#grip = {
      x: Math.min(Math.max(x, left), right) - corner.x,
      y: Math.min(Math.max(y, top), bottom) - corner.y,
    };
    this.#change(true);
    this.#follow();
  }

  get wasDragged(): boolean {
    return this.#wasDragged;
  }

  release(): void {
    cancelAnimationFrame(this.#frame);
  }

  settle(isDrop: boolean) {
    const [from, to] = [this.#from, isDrop ? this.#to : this.#from];
    this.#to = to;
    this.#move(this.#parts.layout.restOf(this.#boxes, from, { from, to }));
    this.#change(false);
    return { from, to };
  }

  get #corner(): Offset {
    const { left, top } = this.#list.getBoundingClientRect();
    return { x: left, y: top };
  }

  #follow(): void {
    const { layout, pointer } = this.#parts;
    const { x, y } = pointer;
    this.#wasDragged ||= Math.hypot(x - this.#start.x, y - this.#start.y) > largestMove;
    if (this.#wasDragged) {
      scrollNearEnds(this.#list, y);
    }
    const corner = this.#corner;
    const offset = layout.follow({ x: x - corner.x - this.#grip.x, y: y - corner.y - this.#grip.y });
    this.#move(offset);
    const to = layout.placeOf(this.#boxes, this.#from, offset);
    if (to !== this.#to) {
      this.#to = to;
      this.#change(true);
    }
    this.#frame = requestAnimationFrame(() => this.#follow());
  }

  #move({ x, y }: Offset): void {
    this.#list.style.setProperty('--drag-offset', `${x}px ${y}px`);
  }

  #change(isHeld: boolean): void {
    this.#parts.onChange({ from: this.#from, to: this.#to, boxes: this.#boxes, isHeld });
  }
}

function scrollNearEnds(list: HTMLElement, y: number): void {
  const scroller = scrollerOf(list);
  if (scroller) {
    const { top, bottom } = scroller.getBoundingClientRect();
    const pull = Math.max(0, y - (bottom - scrollZone)) - Math.max(0, top + scrollZone - y);
    scroller.scrollTop += Math.round((pull / scrollZone) * fastestScroll);
  }
}

function scrollerOf(element: HTMLElement): HTMLElement | null {
  const parent = element.parentElement;
  const scrolls = parent && /auto|scroll/.test(getComputedStyle(parent).overflowY);
  return !parent || scrolls ? parent : scrollerOf(parent);
}

/** The browser asks at a touch's begin whether its moves may be kept from scrolling, so the listener is always there. */
function useScrollLock(list: RefObject<HTMLElement | null>, isLocked: boolean): void {
  const lock = useRef(isLocked);
  lock.current = isLocked;
  useEffect(() => {
    const hold = (event: TouchEvent) => lock.current && event.preventDefault();
    const element = list.current;
    element?.addEventListener('touchmove', hold, { passive: false });
    return () => element?.removeEventListener('touchmove', hold);
  }, [list]);
}
