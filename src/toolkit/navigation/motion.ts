/** How an element comes or goes. Only transform and opacity change, so that no frame needs a layout. */
export interface Motion {
  /** Where and how it is while it isn't there. */
  readonly away: { readonly transform?: string; readonly opacity?: number };
  readonly duration: number;
  readonly easing: string;
}

export const easeOutCubic = 'cubic-bezier(0.215, 0.61, 0.355, 1)';
export const easeInCubic = 'cubic-bezier(0.55, 0.055, 0.675, 0.19)';

const reducedDuration = 100;
/** A page in the background gets no frames, and its animations then never say that they ended. */
const graceForHiddenPages = 100;

/** Resolves when the element has arrived where it rests. */
export function moveIn(element: HTMLElement | null, motion: Motion): Promise<void> {
  return move(element, motion, 0);
}

/** From where the element is now, in the middle of another motion too. It stays away. */
export function moveOut(element: HTMLElement | null, motion: Motion): Promise<void> {
  return move(element, motion, 1);
}

/** The keyframe that isn't given is where the element is without this motion. */
async function move(element: HTMLElement | null, motion: Motion, offset: 0 | 1): Promise<void> {
  if (!element) {
    return;
  }
  const { away, duration, easing } = calmed(motion);
  const animation = element.animate([{ ...away, offset }], {
    duration,
    easing,
    fill: offset ? 'forwards' : 'none',
  });
  await new Promise<void>((resolve) => {
    animation.onfinish = () => resolve();
    animation.oncancel = () => resolve();
    setTimeout(resolve, duration + graceForHiddenPages);
  });
}

/** With reduced motion nothing travels: everything comes and goes in a short fade. */
function calmed(motion: Motion): Motion {
  return matchMedia('(prefers-reduced-motion: reduce)').matches
    ? { away: { opacity: 0 }, duration: Math.min(motion.duration, reducedDuration), easing: 'linear' }
    : motion;
}
