import type { Cancel } from '#/toolkit/cancel';
import { type Place, placeOf } from '#/toolkit/navigation/missed_clicks';
import { pressTimes } from '#/toolkit/navigation/press_times';

/** Who aims at something that has moved by less still hits it. */
const leastMove = 8;

/**
 * What has just moved or appeared inside of this view takes no tap for half a second: who taps it means what stood there
 * before.
 *
 *     <ul ref={guardTaps}>
 */
export function guardTaps(view: HTMLElement | null): Cancel {
  if (!view) {
    return () => {};
  }
  let places = placesIn(view);
  /** Who has begun to press it means it, also when it moves below the finger. */
  let pressed: Element | null = null;
  const observer = new MutationObserver((changes) => {
    // Shown before the press itself is heard of here.
    if (changes.every(({ attributeName }) => attributeName === 'data-pressed')) {
      look();
      return;
    }
    const before = places;
    places = placesIn(view);
    for (const [control, place] of places) {
      const old = before.get(control);
      const hasMoved = !old || Math.hypot(place.x - old.x, place.y - old.y) > leastMove;
      if (hasMoved && control !== pressed) {
        control.animate({ pointerEvents: ['none', 'none'] }, pressTimes.unread);
      }
    }
  });
  observer.observe(view, { subtree: true, childList: true, characterData: true, attributes: true });
  // A window that changes its size moves all, and styles from outside can. A press changes the view as well: unnoted, that
  // would count as a move then, and void it.
  const look = () => {
    places = placesIn(view);
  };
  const sizes = new ResizeObserver(look);
  sizes.observe(view);
  const press = ({ target }: Event) => {
    look();
    pressed = target instanceof Element ? target.closest('button, a') : null;
  };
  const release = () => {
    pressed = null;
  };
  view.addEventListener('pointerdown', press, true);
  view.addEventListener('pointercancel', release, true);
  view.addEventListener('click', release, true);
  return () => {
    observer.disconnect();
    sizes.disconnect();
    view.removeEventListener('pointerdown', press, true);
    view.removeEventListener('pointercancel', release, true);
    view.removeEventListener('click', release, true);
  };
}

function placesIn(view: HTMLElement): ReadonlyMap<HTMLElement, Place> {
  return new Map(
    [...view.querySelectorAll<HTMLElement>('button, a')].map((control) => [control, placeOf(control)]),
  );
}
