import type { NavigationObserver } from '#/toolkit/navigation/navigation_observer';
import { usesRealKeys } from '#/toolkit/navigation/real_keys';
import { closeKeyboard } from './close_keyboard';

/** Closes the on-screen keyboard when the user gets to another page or overlay. */
export const keyboardDismissObserver: NavigationObserver = ({ kind }) => {
  if (kind === 'pop') {
    // What lies below may take the focus back while the next frame is drawn. Whoever types on real keys goes on there.
    requestAnimationFrame(() => setTimeout(() => usesRealKeys() || closeKeyboard()));
  } else if (kind !== 'top') {
    closeKeyboard();
  }
};
