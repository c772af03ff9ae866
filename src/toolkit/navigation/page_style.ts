import { easeInCubic, easeOutCubic, type Motion } from './motion';

/** How a page comes, lies and goes. */
export interface PageStyle {
  /** None: it is there at once. */
  readonly enter: Motion | null;
  readonly exit: Motion | null;
  /** An opaque page hides what lies below as soon as it has arrived. */
  readonly opaque: boolean;
}

const aside = { transform: 'translateX(100%)' };
const below = { transform: 'translateY(100%)' };

/** The ordinary way forward: in from the right. */
export const pushStyle: PageStyle = {
  enter: { away: aside, duration: 300, easing: 'cubic-bezier(0.2, 0, 0, 1)' },
  exit: { away: aside, duration: 220, easing: easeOutCubic },
  opaque: true,
};

/** A full-screen task that comes up from the bottom edge. */
export const slideUpStyle: PageStyle = {
  enter: { away: below, duration: 300, easing: easeOutCubic },
  exit: { away: below, duration: 300, easing: easeInCubic },
  opaque: true,
};

/** For the first page of all, and where nothing of the old page may be seen any more. */
export const atOnceStyle: PageStyle = { enter: null, exit: null, opaque: true };

/** No transition, and what lies below stays visible where the page leaves it free. */
export const inPlaceStyle: PageStyle = { enter: null, exit: null, opaque: false };
