import type { ReactNode } from 'react';
import type { Cancel } from '../cancel';
import { inPlaceStyle } from '../navigation/page_style';
import type { Router } from '../navigation/router';
import { BlockingBarrierView } from './blocking_barrier_view';

/**
 * Keeps the user from doing anything while something runs: it lies above all routes, those opened later too, and
 * no tap or system back takes it away. Call the returned function when the work has ended, in `finally`.
 */
export function showBlockingBarrier(router: Router, label: string, children?: ReactNode): Cancel {
  const route = router.present({
    kind: 'barrier',
    name: label,
    style: inPlaceStyle,
    build: () => <BlockingBarrierView label={label}>{children}</BlockingBarrierView>,
  });
  return () => route.close();
}
