import { type RefObject, useEffect } from 'react';
import { scrolls } from '#/toolkit/navigation/follow_keys';

/** For the place of a web page, which takes all keys once it has the focus. */
export function useKeysToPage(place: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const enterPage = (event: KeyboardEvent) => {
      const field = place.current?.querySelector('textarea');
      const { activeElement: focused } = document;
      // To the page. From there the same key leads to the app's own buttons.
      if (event.key === 'F6') {
        event.preventDefault();
        field?.focus();
      } else if (field && scrolls.test(event.key)) {
        const layer = field.closest('[data-route]');
        const isOnButton = focused?.matches('button') && layer?.contains(focused);
        // Who has only just come wants to read on, also when a button has led there. A space presses it.
        if (focused === layer || (isOnButton && event.key !== ' ')) {
          field.focus();
          // One that is covered, as by a window that it has opened, takes none.
          if (document.activeElement === field) {
            event.preventDefault();
            field.dispatchEvent(new KeyboardEvent(event.type, event));
          }
        }
      }
    };
    window.addEventListener('keydown', enterPage);
    return () => window.removeEventListener('keydown', enterPage);
  }, [place]);
}
