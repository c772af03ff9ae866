/*
 * Frames a page of the gallery as a phone with a router of its own, so that what one phone opens
 * stays off the others.
 */
import { type ReactNode, useState } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { coinAccent } from '../theme/coin_accent';
import styles from './gallery.module.css';

interface GalleryPhoneProps {
  /**
   * Null for the phone that has no coin's accent.
   */
  readonly coin: CoinType | null;
  readonly width: number;
  readonly height: number;
  readonly direction: string;
  readonly children: ReactNode;
}

/** One screen in the accent of a coin. Menus, sheets and alerts open inside it. */
export function GalleryPhone({ coin, width, height, direction, children }: GalleryPhoneProps) {
  // Made once, so the route keeps the children of the first render. The gallery puts the page's
  // name into the key: another page gets a new phone.
  const [router] = useState(() => {
    const phone = new Router({
      routes: [{ path: '/', name: 'phone', build: () => <div className={styles.content}>{children}</div> }],
      buildError: () => null,
    });
    // Goes to the only route before `RootView` is first drawn.
    phone.go('/');
    return phone;
  });
  return (
    <section aria-label={coin?.displayName ?? 'No coin'}>
      <div
        className={styles.screen}
        style={{ ...coinAccent(coin), width, height }}
        dir={direction}
        data-screen={coin?.name ?? 'none'}
      >
        <RouterContext value={router}>
          <RootView />
        </RouterContext>
      </div>
    </section>
  );
}
