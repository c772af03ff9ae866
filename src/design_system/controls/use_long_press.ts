import { type HTMLAttributes, useEffect, useRef } from 'react';
import { largestMove } from '#/toolkit/navigation/missed_clicks';
import { holdTime, noteHold } from '#/toolkit/navigation/press_cover';

type LongPressHandlers = Pick<
  HTMLAttributes<HTMLElement>,
  | 'onPointerDown'
  | 'onPointerMove'
  | 'onPointerUpCapture'
  | 'onPointerLeave'
  | 'onPointerCancel'
  | 'onClickCapture'
  | 'onContextMenu'
>;

/**
 * For an element that does something when it is held. The tap that would follow is taken away, and so is the menu
 * that the browser opens for a long touch:
 *
 *     <li {...useLongPress(openMenu)}>
 */
export function useLongPress(onLongPress: () => void): LongPressHandlers {
  const press = useRef({ timer: 0, x: 0, y: 0, wasLong: false });
  const stop = () => clearTimeout(press.current.timer);
  useEffect(() => () => clearTimeout(press.current.timer), []);
  return {
    onPointerDown({ button, isPrimary, clientX: x, clientY: y }) {
      stop();
      press.current.wasLong = false;
      if (isPrimary && button === 0) {
        const timer = window.setTimeout(() => {
          press.current.wasLong = true;
          noteHold();
          onLongPress();
        }, holdTime());
        press.current = { timer, x, y, wasLong: false };
      }
    },
    onPointerMove({ clientX, clientY }) {
      if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > largestMove) {
        stop();
      }
    },
    onPointerUpCapture(event) {
      stop();
      // For those who count taps when the finger is lifted.
      if (press.current.wasLong) {
        event.stopPropagation();
      }
    },
    onPointerLeave: stop,
    onPointerCancel: stop,
    onClickCapture(event) {
      // A click without a pointer comes from the keyboard.
      if (press.current.wasLong && event.detail > 0) {
        press.current.wasLong = false;
        event.stopPropagation();
      }
    },
    onContextMenu(event) {
      const isTouch = (event.nativeEvent as globalThis.PointerEvent).pointerType === 'touch';
      // Until then it may be a slow tap, of which "missed_clicks.ts" makes a click.
      if (!isTouch || press.current.wasLong) {
        event.preventDefault();
      }
    },
  };
}
