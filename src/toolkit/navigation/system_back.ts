import type { Cancel } from '../cancel';

const key = 'backGuard';
/** The app rests on the last of three entries. One below would do, but a second quick back must find another. */
const resting = 2;

/**
 * Calls `onBack` for the browser's back button, its gesture and Escape.
 *
 * The browser's history holds nothing of the app's pages. It holds a few equal entries; each back is answered by
 * going forward to the last one again, so the address never changes and there is never a way forward. Browsers
 * pass over entries that were added before the user did anything, so these wait for the first touch or key.
 */
export function listenForSystemBack(onBack: () => void): Cancel {
  const { history, navigator } = window;
  let place = placeIn(history.state);
  if (place !== null && place < resting) {
    history.go(resting - place);
  }

  const layEntries = () => {
    if (place !== null || !navigator.userActivation?.hasBeenActive) {
      return;
    }
    history.replaceState({ [key]: 0 }, '');
    for (let next = 1; next <= resting; next += 1) {
      history.pushState({ [key]: next }, '');
    }
    place = resting;
  };

  const onPopState = (event: PopStateEvent) => {
    const now = placeIn(event.state);
    if (now === null || place === null) {
      return;
    }
    const before = place;
    place = now;
    if (now < resting) {
      history.go(resting - now);
    }
    // On the way forward again it may stop in between when the user was quick.
    if (now < before) {
      onBack();
    }
  };

  const onKeyDown = (event: KeyboardEvent) => {
    layEntries();
    if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing && !event.repeat) {
      onBack();
    }
  };

  const listeners = new AbortController();
  const { signal } = listeners;
  window.addEventListener('popstate', onPopState, { signal });
  window.addEventListener('keydown', onKeyDown, { signal });
  window.addEventListener('pointerup', layEntries, { signal, capture: true });
  return () => listeners.abort();
}

function placeIn(state: unknown): number | null {
  const place = typeof state === 'object' && state !== null && key in state ? state[key] : null;
  return typeof place === 'number' ? place : null;
}
