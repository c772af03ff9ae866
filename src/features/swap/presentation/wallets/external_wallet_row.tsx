import { WalletIcon } from '#/design_system/icons/icons';
import { SwapScreenMessages } from '#/l10n/swap_screen_messages';
import { PickerRow } from './picker_row';
import styles from './picker_row.module.css';

export function ExternalWalletRow({ isChosen, onTap }: { isChosen: boolean; onTap: () => void }) {
  return (
    <PickerRow
      logo={
        <span className={styles.icon}>
          <WalletIcon size={18} />
        </span>
      }
      title={SwapScreenMessages.externalWallet}
      subtitle={<span className={styles.note}>{SwapScreenMessages.externalWalletNote}</span>}
      isChosen={isChosen}
      viewKey="swap_picker_external_wallet"
      onTap={onTap}
    />
  );
}
