import { type PointerEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { type Box, offsetAt, placeOf } from './reorder';
import { largestMove, longPressMs } from './use_long_press';

/** An item that was lifted out of its list. */
export interface Drag {
  readonly from: number;
  /** Where it would lie if it were let go now. */
  readonly to: number;
  readonly height: number;
  readonly isHeld: boolean;
}

interface DragListeners {
  onLift(): void;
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
export function useReorderDrag(list: RefObject<HTMLElement | null>, { onLift, onDrop }: DragListeners) {
  const [drag, setDrag] = useState<Drag | null>(null);
  const stop = useRef<Cancel>(() => {});
  useEffect(() => () => stop.current(), []);
  useScrollLock(list, drag !== null);

  function onPointerDown({ target, isPrimary, button, clientX, clientY, pointerId }: PointerEvent): void {
    const element = list.current;
    const handle = target instanceof Element && target.closest('[data-drag-handle]');
    if (!element || !handle || !isPrimary || button !== 0 || drag) {
      return;
    }
    const ending = new AbortController();
    const pointer = { y: clientY };
    let lifted: LiftedItem | null = null;
    const cancelTimer = startTimer(longPressMs, () => {
      lifted = new LiftedItem(element, handle, pointer, setDrag);
      element.setPointerCapture(pointerId);
      onLift();
    });
    stop.current = () => {
      ending.abort();
      cancelTimer();
      lifted?.release();
    };
    const end = (isDrop: boolean) => {
      stop.current();
      if (lifted) {
        const { from, to } = lifted.settle(isDrop);
        stop.current = startTimer(settleMs, () =>
          // In one frame, or the items would jump.
          flushSync(() => {
            setDrag(null);
            if (from !== to) {
              onDrop(from, to);
            }
          }),
        );
      }
    };
    const { signal } = ending;
    addEventListener('pointerup', () => end(true), { signal });
    addEventListener('pointercancel', () => end(false), { signal });
    addEventListener(
      'pointermove',
      (move) => {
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

/** Follows the pointer frame by frame, also while the list scrolls below it. */
class LiftedItem {
  readonly #list: HTMLElement;
  readonly #pointer: { readonly y: number };
  readonly #onChange: (drag: Drag) => void;
  readonly #boxes: readonly Box[];
  readonly #from: number;
  /** Where in the list it was taken. */
  readonly #grip: number;
  #to: number;
  #frame = 0;

  constructor(
    list: HTMLElement,
    handle: Element,
    pointer: { readonly y: number },
    onChange: (drag: Drag) => void,
  ) {
    this.#list = list;
    this.#pointer = pointer;
    this.#onChange = onChange;
    const items = [...list.children];
    this.#boxes = items.map((item) => {
      const { top, height } = item.getBoundingClientRect();
      return { top: top - this.#listTop, height };
    });
    this.#from = items.findIndex((item) => item.contains(handle));
    this.#to = this.#from;
    // The item may have moved away from the finger since it was touched.
    const { top, bottom } = handle.getBoundingClientRect();
    this.#grip = Math.min(Math.max(pointer.y, top), bottom) - this.#listTop;
    this.#change(true);
    this.#follow();
  }

  release(): void {
    cancelAnimationFrame(this.#frame);
  }

  settle(isDrop: boolean) {
    const [from, to] = [this.#from, isDrop ? this.#to : this.#from];
    this.#to = to;
    this.#move(offsetAt(this.#boxes, from, to));
    this.#change(false);
    return { from, to };
  }

  get #listTop(): number {
    return this.#list.getBoundingClientRect().top;
  }

  #follow(): void {
    scrollNearEnds(this.#list, this.#pointer.y);
    const offset = this.#pointer.y - this.#listTop - this.#grip;
    this.#move(offset);
    const to = placeOf(this.#boxes, this.#from, offset);
    if (to !== this.#to) {
      this.#to = to;
      this.#change(true);
    }
    this.#frame = requestAnimationFrame(() => this.#follow());
  }

  #move(offset: number): void {
    this.#list.style.setProperty('--drag-offset', `${offset}px`);
  }

  #change(isHeld: boolean): void {
    const height = this.#boxes[this.#from]?.height ?? 0;
    this.#onChange({ from: this.#from, to: this.#to, height, isHeld });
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
