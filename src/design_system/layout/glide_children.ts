import type { Cancel } from '#/toolkit/cancel';
import { easeOutCubic, moveIn } from '#/toolkit/navigation/motion';

const duration = 250;

/**
 * Children of this view that something new pushes aside, or that close a gap, go there from where they were. Without it they
 * would jump.
 *
 *     <section ref={glideChildren}>
 */
export function glideChildren(view: HTMLElement | null): Cancel {
  if (!view) {
    return () => {};
  }
  let places = placesIn(view);
  const look = () => {
    places = placesIn(view);
  };
  const changes = new MutationObserver((records) => {
    const before = places;
    look();
    const moved = [...places].flatMap(([child, { x, y }]) => {
      const old = before.get(child);
      return old && (old.x !== x || old.y !== y) ? [{ child, x: old.x - x, y: old.y - y }] : [];
    });
    if (moved.length > 0 && !view.checkVisibility()) {
      drawAnew(view);
    } else if (records.every(({ type }) => type !== 'attributes')) {
      for (const { child, x, y } of moved) {
        void moveIn(child, {
          away: { transform: `translate(${x}px, ${y}px)` },
          duration,
          easing: easeOutCubic,
        });
      }
    }
  });
  // What was dragged lies there already when that ends.
  const attributeFilter = ['data-drag'];
  changes.observe(view, { subtree: true, childList: true, characterData: true, attributeFilter });
  // A window that changes its size moves all.
  const sizes = new ResizeObserver(look);
  sizes.observe(view);
  return () => {
    changes.disconnect();
    sizes.disconnect();
  };
}

/** Another page hides it. When that goes, all stands there as if it had never been elsewhere, for the browser as well. */
function drawAnew(view: HTMLElement): void {
  view.style.display = 'none';
  view.getBoundingClientRect();
  view.style.display = '';
}

/** Within the view, as they are laid out: no motion changes it. */
function placesIn(view: HTMLElement) {
  const children = [...view.children].filter((child) => child instanceof HTMLElement);
  const isParent = view === children[0]?.offsetParent;
  const [left, top] = isParent ? [0, 0] : [view.offsetLeft, view.offsetTop];
  return new Map(children.map((child) => [child, { x: child.offsetLeft - left, y: child.offsetTop - top }]));
}
