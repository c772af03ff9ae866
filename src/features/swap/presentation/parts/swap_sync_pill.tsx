import { ProgressCircle } from '#/design_system/views/progress_circle';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './swap_sync_pill.module.css';

/** Why a swap has to wait: the wallet is still catching up. */
export function SwapSyncPill() {
  return (
    <p className={styles.pill} role="status" data-key="swap_sync_pill">
      <ProgressCircle size={14} thickness={2} color="currentColor" />
      <span>{SwapFormMessages.synchronizing}</span>
    </p>
  );
}
