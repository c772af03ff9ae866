import type { Cancel } from '../cancel';
import { startTimer } from '../timers';
import styles from './press_cover.module.css';

/**
 * Nobody sees what has come and aims at it sooner. The second press of a double click comes sooner, also that of a slow hand:
 * it is slow in each press, not between them.
 */
const reactionMs = 250;

interface Press {
  readonly x: number;
  readonly y: number;
  readonly sign: string | null;
}

let lastPress: Press | null = null;

export function followPresses(): Cancel {
  const onPointerDown = ({ clientX: x, clientY: y, target }: PointerEvent) => {
    lastPress = { x, y, sign: signOf(target) };
  };
  window.addEventListener('pointerdown', onPointerDown, { capture: true });
  return () => window.removeEventListener('pointerdown', onPointerDown, { capture: true });
}

/**
 * To be called when a page or overlay has come or is in sight again. What lies under the finger now can be pressed a moment
 * later, and all the rest at once. So can the same sign, as two taps on "Back" close two pages.
 */
export function coverLastPress(): void {
  if (!lastPress) {
    return;
  }
  const { x, y, sign } = lastPress;
  if (sign !== null && sign === signOf(document.elementFromPoint(x, y))) {
    return;
  }
  const cover = document.createElement('div');
  cover.className = styles.cover ?? '';
  cover.style.translate = `${x}px ${y}px`;
  document.body.append(cover);
  startTimer(reactionMs, () => cover.remove());
}

/** What a button without words is called. */
function signOf(target: EventTarget | null): string | null {
  return target instanceof Element ? (target.closest('button')?.ariaLabel ?? null) : null;
}
