/** How an element comes or goes. Keyframes hold only transform and opacity, so that no frame needs a layout. */
export interface Motion {
  readonly keyframes: readonly MotionKeyframe[];
  readonly duration: number;
  readonly easing: string;
}

export interface MotionKeyframe {
  readonly transform?: string;
  readonly opacity?: number;
  /** Place in time from 0 to 1; spread evenly when left out. */
  readonly offset?: number;
}

export const easeOutCubic = 'cubic-bezier(0.215, 0.61, 0.355, 1)';
export const easeInCubic = 'cubic-bezier(0.55, 0.055, 0.675, 0.19)';

const reducedDuration = 100;
/** A page in the background gets no frames, and its animations then never say that they ended. */
const graceForHiddenPages = 100;

const running = new WeakMap<Element, Animation>();

/** From the keyframes to where the element rests. Resolves when it has arrived, or was sent elsewhere. */
export function moveIn(element: HTMLElement, motion: Motion): Promise<void> {
  const { keyframes, ...timing } = calmed(motion);
  running.get(element)?.cancel();
  return run(element, [...keyframes, placeOf(element)], timing, 'none');
}

/** From where the element is now, in the middle of another motion too, to the keyframes; it stays there. */
export function moveOut(element: HTMLElement, motion: Motion): Promise<void> {
  const { keyframes, ...timing } = calmed(motion);
  const start = placeOf(element);
  running.get(element)?.cancel();
  return run(element, [start, ...keyframes], timing, 'forwards');
}

/** From where the element is now to a new resting place. */
export function moveTo(element: HTMLElement, place: MotionKeyframe, timing: Omit<Motion, 'keyframes'>): void {
  const start = placeOf(element);
  halt(element, place);
  void run(element, [start, placeOf(element)], { ...timing, duration: shortened(timing.duration) }, 'none');
}

/** Ends a motion and leaves the element at the given place. */
export function halt(element: HTMLElement, place: MotionKeyframe): void {
  running.get(element)?.cancel();
  if (place.transform !== undefined) {
    element.style.transform = place.transform;
  }
  if (place.opacity !== undefined) {
    element.style.opacity = String(place.opacity);
  }
}

function prefersReducedMotion(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches;
}

function shortened(duration: number): number {
  return prefersReducedMotion() ? Math.min(duration, reducedDuration) : duration;
}

/** With reduced motion nothing travels: everything comes and goes in a short fade. */
function calmed(motion: Motion): Motion {
  return prefersReducedMotion()
    ? { keyframes: [{ opacity: 0 }], duration: shortened(motion.duration), easing: 'linear' }
    : motion;
}

function placeOf(element: Element): MotionKeyframe {
  const { transform, opacity } = getComputedStyle(element);
  return { transform, opacity: Number(opacity || 1) };
}

async function run(
  element: HTMLElement,
  keyframes: readonly MotionKeyframe[],
  timing: Omit<Motion, 'keyframes'>,
  fill: FillMode,
): Promise<void> {
  const animation = element.animate(
    keyframes.map((keyframe) => ({ ...keyframe })),
    { ...timing, fill },
  );
  running.set(element, animation);
  await new Promise<void>((resolve) => {
    animation.onfinish = () => resolve();
    animation.oncancel = () => resolve();
    setTimeout(resolve, timing.duration + graceForHiddenPages);
  });
}
