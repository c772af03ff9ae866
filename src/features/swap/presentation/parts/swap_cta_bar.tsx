import type { ComponentProps } from 'react';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import styles from './swap_cta_bar.module.css';
import { SwapSyncPill } from './swap_sync_pill';

interface SwapCtaBarProps extends ComponentProps<typeof SendCtaBar> {
  /** The wallet is catching up, which is why nothing can be confirmed yet. */
  readonly syncing: boolean;
}

/** The call to action of a swap. */
export function SwapCtaBar({ syncing, ...bar }: SwapCtaBarProps) {
  return (
    <div className={styles.bar}>
      {syncing && (
        <div className={styles.notice}>
          <SwapSyncPill />
        </div>
      )}
      <SendCtaBar {...bar} />
    </div>
  );
}
