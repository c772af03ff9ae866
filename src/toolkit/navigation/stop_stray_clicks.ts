import type { Cancel } from '../cancel';
import type { Router } from './router';

/**
 * Drops the second click of a double click when the first one has opened or closed something. It would press
 * whatever lies there now, such as "Send" on the page that "Review" has opened.
 */
export function stopStrayClicks(router: Router): Cancel {
  let topBefore = router.routes.at(-1);
  const onClick = (event: MouseEvent) => {
    const top = router.routes.at(-1);
    if (event.detail > 1 && top !== topBefore) {
      event.preventDefault();
      event.stopPropagation();
    }
    topBefore = top;
  };
  window.addEventListener('click', onClick, { capture: true });
  return () => window.removeEventListener('click', onClick, { capture: true });
}
