import type { Cancel } from '../cancel';
import { isSameControl } from './missed_clicks';
import { pressTimes } from './press_times';

const presses = /^(Enter| )$/;

/**
 * Enter or a space that is pressed twice presses only what had the focus first. Where that has given way, the keys are at what
 * stands in its place or below a sheet, which nobody has read or chosen yet. Who goes there by another key or a finger has.
 */
export function stopSecondKeys(): Cancel {
  const ending = new AbortController();
  const options = { capture: true, signal: ending.signal };
  let pressed: Element | null = null;
  let pressedBy = '';
  let isDown = false;
  /** The first press hasn't led the focus on yet. */
  let isAtWork = false;
  /** When it has ended, or has done so. */
  let since = 0;
  const forget = () => {
    pressed = null;
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, repeat, target, timeStamp } = event;
    if (!presses.test(key) || !(target instanceof Element)) {
      forget();
      return;
    }
    const isSecond = key === pressedBy && isTaken(pressed) && !isSameControl(pressed, target);
    if (isSecond && timeStamp - since < pressTimes.unread) {
      event.preventDefault();
      event.stopPropagation();
    } else if (!repeat) {
      pressed = target;
      pressedBy = key;
      isDown = true;
      isAtWork = true;
      since = timeStamp;
    }
  };
  const onKeyUp = ({ timeStamp }: KeyboardEvent) => {
    since = isDown ? timeStamp : since;
    isDown = false;
  };
  const onFocus = ({ timeStamp }: FocusEvent) => {
    since = isAtWork && timeStamp - since < pressTimes.pause ? timeStamp : since;
    isAtWork = false;
  };
  window.addEventListener('keydown', onKeyDown, options);
  window.addEventListener('keyup', onKeyUp, options);
  window.addEventListener('focusin', onFocus, options);
  window.addEventListener('pointerdown', forget, options);
  window.addEventListener('input', forget, options); // Not all that is written comes from keys.
  return () => ending.abort();
}

/** Whether it can't have the focus any more. Where it could, somebody has led the keys away from it. */
const isTaken = (control: Element | null) =>
  control !== null && (!control.isConnected || control.matches(':disabled, [inert], [inert] *'));
