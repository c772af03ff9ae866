/*
 * Listens for presses once on `root`, so elements added later ripple too. Each accepted press gets
 * its own timer, listeners and ripple element in `press`, which also lets the ripple fade at the
 * end. Cancelling stops new ripples only; a press under way still ends by its own listeners.
 */
import type { Cancel } from '#/platform/cancel';

const fadeMs = 200;
/** A touch that begins to scroll within this time leaves no trace. */
const touchDelayMs = 80;
/**
 * The fade waits this long after the press ends, so even a ripple drawn at the last moment can be
 * seen. It is gone after 150 + 200 = 350 ms.
 */
const shortestMs = 150;

/**
 * Draws the touch ripple on every element inside `root` that has the attribute `data-ripple`, within that
 * element's rounded corners:
 *
 *     <button type="button" data-ripple>…</button>
 */
export function drawRipples(root: HTMLElement): Cancel {
  const onDown = (event: PointerEvent) => {
    const surface = event.target instanceof Element && event.target.closest<HTMLElement>('[data-ripple]');
    // A control inside the surface has the touch to itself.
    const control = event.target instanceof Element && event.target.closest('button, a, input, textarea');
    // Further fingers and the other mouse buttons draw nothing.
    if (
      event.isPrimary &&
      event.button === 0 &&
      surface &&
      !isInside(control, surface) &&
      isEnabled(surface)
    ) {
      press(surface, event);
    }
  };
  root.addEventListener('pointerdown', onDown);
  return () => root.removeEventListener('pointerdown', onDown);
}

/**
 * A button that is itself the surface is its own closest control and must not count, or it would
 * never ripple. A control around the surface doesn't count either.
 */
function isInside(element: Element | false | null, surface: Element): boolean {
  return !!element && element !== surface && surface.contains(element);
}

function isEnabled(surface: HTMLElement): boolean {
  return !surface.matches(':disabled, [aria-disabled="true"]');
}

function press(surface: HTMLElement, { clientX, clientY, pointerType }: PointerEvent): void {
  // One abort removes all three listeners, so `end` runs once, whichever event comes first.
  const ended = new AbortController();
  const { signal } = ended;
  let ripple: HTMLElement | null = null;
  const show = () => {
    ripple ??= addRipple(surface, clientX, clientY);
  };
  const delay = setTimeout(show, pointerType === 'touch' ? touchDelayMs : 0);
  const end = (isTap: boolean) => {
    ended.abort();
    clearTimeout(delay);
    // A tap shorter than the touch delay has no ripple yet and gets it now. A scroll that cancels
    // the press in that time leaves `ripple` null, and `fade` does nothing.
    if (isTap) {
      show();
    }
    fade(ripple);
  };
  // Listens on the window while capturing, so a handler further down that stops the event can't
  // leave the ripple behind.
  addEventListener('pointerup', () => end(true), { signal, capture: true });
  addEventListener('pointercancel', () => end(false), { signal, capture: true });
  surface.addEventListener('pointerleave', () => end(false), { signal });
}

function addRipple(surface: HTMLElement, clientX: number, clientY: number): HTMLElement {
  const { left, top, width, height } = surface.getBoundingClientRect();
  const [x, y] = [clientX - left, clientY - top];
  // Distance to the farthest corner, so that the circle covers the whole surface. On 100 × 40
  // pressed at (30, 10) it is hypot(70, 30) ≈ 76, which makes the size about 152px.
  const reach = Math.hypot(Math.max(x, width - x), Math.max(y, height - y));
  const ripple = document.createElement('span');
  ripple.className = 'ripple';
  ripple.ariaHidden = 'true';
  ripple.style.setProperty('--ripple-x', `${x}px`);
  ripple.style.setProperty('--ripple-y', `${y}px`);
  ripple.style.setProperty('--ripple-size', `${2 * reach}px`);
  surface.append(ripple);
  return ripple;
}

function fade(ripple: HTMLElement | null): void {
  // `forwards` keeps the ripple invisible between the end of the fade and its removal; otherwise
  // it could flash up again.
  const animation = ripple?.animate([{ opacity: 0 }], {
    duration: fadeMs,
    delay: shortestMs,
    fill: 'forwards',
  });
  animation?.addEventListener('finish', () => ripple?.remove());
}
