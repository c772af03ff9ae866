import type { Cancel } from '#/toolkit/cancel';

const fadeMs = 200;
/** A touch that begins to scroll within this time draws nothing. */
const touchDelayMs = 80;
/** A short tap can be seen too. */
const shortestMs = 150;

/**
 * Shows what a finger or the mouse presses, anywhere inside `root`. A button has the attribute `data-pressed` while
 * it is pressed, until it is let go or left. What has the attribute `data-ripple` shows the touch ripple within its
 * rounded corners:
 *
 *     <button type="button" data-ripple>…</button>
 */
export function giveTouchFeedback(root: HTMLElement): Cancel {
  const onDown = (event: PointerEvent) => {
    const { target, isPrimary, button, pointerId } = event;
    if (!isPrimary || button !== 0 || !(target instanceof Element)) {
      return;
    }
    const control = target.closest<HTMLElement>('a, button, input, textarea, [data-ripple]');
    if (control && !control.matches(':disabled, [aria-disabled="true"]')) {
      // Otherwise the browser wouldn't tell when a finger leaves the control.
      if (target.hasPointerCapture(pointerId)) {
        target.releasePointerCapture(pointerId);
      }
      press(control, event);
    }
  };
  // Before the control's own listener, which may capture the pointer for a drag.
  root.addEventListener('pointerdown', onDown, { capture: true });
  return () => root.removeEventListener('pointerdown', onDown, { capture: true });
}

function press(control: HTMLElement, event: PointerEvent): void {
  const ended = new AbortController();
  const { signal } = ended;
  const endRipple = control.dataset.ripple === undefined ? null : startRipple(control, event);
  control.dataset.pressed = 'true';
  const end = (isTap: boolean) => {
    ended.abort();
    delete control.dataset.pressed;
    endRipple?.(isTap);
  };
  addEventListener('pointerup', () => end(true), { signal, capture: true });
  addEventListener('pointercancel', () => end(false), { signal, capture: true });
  control.addEventListener('pointerleave', () => end(false), { signal });
}

/** The answer ends it; a tap is shown however short it was. */
function startRipple(
  surface: HTMLElement,
  { clientX, clientY, pointerType }: PointerEvent,
): (isTap: boolean) => void {
  let ripple: HTMLElement | null = null;
  const show = () => {
    ripple ??= addRipple(surface, clientX, clientY);
  };
  const delay = setTimeout(show, pointerType === 'touch' ? touchDelayMs : 0);
  return (isTap) => {
    clearTimeout(delay);
    if (isTap) {
      show();
    }
    const fade = ripple?.animate([{ opacity: 0 }], {
      duration: fadeMs,
      delay: shortestMs,
      fill: 'forwards',
    });
    fade?.addEventListener('finish', () => ripple?.remove());
  };
}

function addRipple(surface: HTMLElement, clientX: number, clientY: number): HTMLElement {
  const { left, top, width, height } = surface.getBoundingClientRect();
  const [x, y] = [clientX - left, clientY - top];
  const reach = Math.hypot(Math.max(x, width - x), Math.max(y, height - y));
  const ripple = document.createElement('span');
  ripple.className = 'ripple';
  ripple.style.setProperty('--ripple-x', `${x}px`);
  ripple.style.setProperty('--ripple-y', `${y}px`);
  ripple.style.setProperty('--ripple-size', `${2 * reach}px`);
  surface.append(ripple);
  return ripple;
}
