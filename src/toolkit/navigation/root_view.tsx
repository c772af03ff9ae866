import { useEffect, useLayoutEffect } from 'react';
import { useListenable } from '../use_listenable';
import { StackView } from './stack_view';
import styles from './stack_view.module.css';
import { listenForSystemBack } from './system_back';
import { useRouter } from './use_router';

/** Draws all pages and overlays of the router and hears the user's wish to go back. Fills its parent. */
export function RootView() {
  const router = useRouter();
  const layers = useListenable(router, () => router.layers);
  useLayoutEffect(() => router.attachView(), [router]);
  useEffect(() => listenForSystemBack(() => router.maybePop()), [router]);
  return (
    <div className={styles.layer}>
      <StackView layers={layers} />
    </div>
  );
}
