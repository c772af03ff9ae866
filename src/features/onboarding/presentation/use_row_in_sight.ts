import { type RefObject, useEffect, useRef } from 'react';
import { useIsTopRoute } from '#/toolkit/navigation/use_route';

/**
 * Scrolls to the open wallet's row when the user comes to the page and another wallet has been opened since the last
 * time. Otherwise the page is as it was left.
 */
export function useRowInSight(page: RefObject<HTMLElement | null>, openWalletId: string | null): void {
  const isTop = useIsTopRoute();
  const seenId = useRef<string | null>(null);
  useEffect(() => {
    if (isTop && seenId.current !== openWalletId) {
      seenId.current = openWalletId;
      void page.current?.querySelector('[aria-current="true"]')?.scrollIntoView({ block: 'nearest' });
    }
  }, [page, isTop, openWalletId]);
}
