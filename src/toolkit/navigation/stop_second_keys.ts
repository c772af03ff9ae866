import type { Cancel } from '../cancel';
import { isSameControl } from './missed_clicks';
import { flips } from './press_cover';
import { pressTimes } from './press_times';
import { typesText } from './use_layer_focus';

const presses = /^(Enter| )$/;

/**
 * Enter or a space that is pressed twice presses only what had the focus first. Where that has given way, the keys are at what
 * stands in its place or below a sheet, which nobody has read or chosen yet. Who goes there by another key or a finger has.
 * Nor does the second press turn a switch back.
 */
export function stopSecondKeys(): Cancel {
  const ending = new AbortController();
  const options = { capture: true, signal: ending.signal };
  let pressed: Element | null = null;
  let pressedBy = '';
  let isDown = false;
  /** The press that goes on was a second one, and so is all that a held key repeats. */
  let isStopped = false;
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
    const isSame = isSameControl(pressed, target);
    const isAgain = isSame
      ? !repeat && target.closest(flips) && timeStamp - since < pressTimes.reaction
      : isTaken(pressed) && !goesOn(pressed, target) && timeStamp - since < pressTimes.unread;
    isStopped = key === pressedBy && ((repeat && isStopped) || !!isAgain);
    if (isStopped) {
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

/** Enter ends a text. Whoever knows the page presses it again at once to go on, where it presses no control. */
const goesOn = (pressed: Element | null, target: Element) =>
  pressed?.matches(typesText) && target.matches('[tabindex="-1"]');

/** Whether it can't have the focus any more. Where it could, somebody has led the keys away from it. */
const isTaken = (control: Element | null) =>
  control !== null && (!control.isConnected || control.matches(':disabled, [inert], [inert] *'));
