import { easeInCubic, easeOutCubic, type Motion } from './motion';

/** How a page comes, lies and goes. */
export interface PageStyle {
  /** None: it is there at once. */
  readonly enter: Motion | null;
  readonly exit: Motion | null;
  /** An opaque page hides what lies below as soon as it has arrived. */
  readonly opaque: boolean;
}

/** The ordinary way forward: a short step in from the right. */
export const pushStyle: PageStyle = {
  enter: {
    keyframes: [
      { transform: 'translateX(56px)', opacity: 0 },
      { opacity: 1, offset: 0.6 },
    ],
    duration: 240,
    easing: 'cubic-bezier(0.2, 0, 0, 1)',
  },
  exit: {
    keyframes: [{ transform: 'translateX(56px)', opacity: 0 }],
    duration: 180,
    easing: 'cubic-bezier(0.3, 0, 0.8, 0.15)',
  },
  opaque: true,
};

/** A full-screen task that comes up from the bottom edge. */
export const slideUpStyle: PageStyle = {
  enter: { keyframes: [{ transform: 'translateY(100vh)' }], duration: 300, easing: easeOutCubic },
  exit: { keyframes: [{ transform: 'translateY(100vh)' }], duration: 300, easing: easeInCubic },
  opaque: true,
};

/** No transition, and what lies below stays visible where the page leaves it free. */
export const inPlaceStyle: PageStyle = { enter: null, exit: null, opaque: false };
