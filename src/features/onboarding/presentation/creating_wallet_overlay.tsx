import { SwitchingOverlay } from '#/design_system/views/switching_overlay';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import styles from './creating_wallet_overlay.module.css';

/** Keeps all touches from the page below, and is seen only when the wallet takes its time. */
export function CreatingWalletOverlay() {
  return (
    <div className={styles.overlay}>
      <SwitchingOverlay message={AddWalletMessages.creating} viewKey="creating_wallet_overlay" />
    </div>
  );
}
