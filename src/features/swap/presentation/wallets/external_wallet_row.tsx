/*
 * Offers a wallet outside the app as a choice, in the same row layout as the other entries of the
 * picker. Whether it is chosen, and what a tap does, is up to the caller.
 */
import { WalletIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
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
      title={SwapFormMessages.externalWallet}
      subtitle={<span className={styles.note}>{SwapFormMessages.externalWalletNote}</span>}
      isChosen={isChosen}
      viewKey="swap_picker_external_wallet"
      onTap={onTap}
    />
  );
}
