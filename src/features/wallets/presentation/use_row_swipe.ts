import { type KeyboardEvent, type PointerEvent, type RefObject, useRef } from 'react';
import { FingerSpeed } from '#/toolkit/finger_speed';
import { delay } from '#/toolkit/timers';

const slopPx = 12;
/** Which share of its width a row has to be moved by, unless it is thrown. */
const enough = 0.4;
const throwPxPerMs = 0.7;
/** As in the style sheet. */
const moveMs = 200;

interface Swipe {
  readonly x: number;
  readonly y: number;
  /** The movement has turned out to be one towards the start of the line. */
  isMoving: boolean;
  /** So far, towards the start of the line. */
  way: number;
  readonly speed: FingerSpeed;
}

/**
 * Moves a row with the finger towards the start of its line; `--swipe` says how far it is, from 0 to 1. One that is
 * let go far enough aside goes out of sight, and comes back when `onSwiped` has ended.
 */
export function useRowSwipe(view: RefObject<HTMLElement | null>, onSwiped: () => Promise<void>) {
  const current = useRef<Swipe | null>(null);
  const isAside = useRef(false);

  const show = (share: number, isHeld: boolean) => {
    view.current?.style.setProperty('--swipe', `${share}`);
    view.current?.toggleAttribute('data-held', isHeld);
  };

  const moveAside = async () => {
    isAside.current = true;
    show(1, false);
    await delay(moveMs);
    try {
      await onSwiped();
    } finally {
      isAside.current = false;
      show(0, false);
    }
  };

  const remove = () => {
    if (!isAside.current) {
      void moveAside();
    }
  };

  const end = (letGoAt: number | null) => {
    const swipe = current.current;
    current.current = null;
    if (!swipe?.isMoving || !view.current) {
      return;
    }
    const isFarEnough = swipe.way > enough * view.current.offsetWidth;
    if (letGoAt !== null && (isFarEnough || swipe.speed.at(letGoAt) > throwPxPerMs)) {
      void moveAside();
    } else {
      show(0, false);
    }
  };

  const handlers = {
    onPointerDown({ isPrimary, button, clientX: x, clientY: y }: PointerEvent<HTMLElement>) {
      if (isPrimary && button === 0 && !isAside.current) {
        current.current = { x, y, isMoving: false, way: 0, speed: new FingerSpeed() };
      }
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      const { buttons, clientX, clientY, currentTarget, pointerId, timeStamp: time } = event;
      const swipe = current.current;
      // A mouse may have been let go elsewhere.
      if (!swipe || buttons === 0) {
        return;
      }
      const towardsStart = getComputedStyle(currentTarget).direction === 'rtl' ? 1 : -1;
      const way = (clientX - swipe.x) * towardsStart;
      if (!swipe.isMoving) {
        const rise = Math.abs(clientY - swipe.y);
        if (Math.max(Math.abs(way), rise) < slopPx) {
          return;
        }
        if (way < rise) {
          current.current = null;
          return;
        }
        swipe.isMoving = true;
        // The row's own button hears of no click then.
        currentTarget.setPointerCapture(pointerId);
      }
      swipe.way = way;
      swipe.speed.add(way, time);
      show(Math.min(Math.max(way / currentTarget.offsetWidth, 0), 1), true);
    },
    onPointerUp: ({ timeStamp }: PointerEvent) => end(timeStamp),
    onPointerCancel: () => end(null),
    /** For those who have no pointer. */
    onKeyDown({ key }: KeyboardEvent) {
      if (key === 'Delete') {
        remove();
      }
    },
  };
  return { handlers, remove };
}
