/*
 * Puts a wallet's contents and a check box into one label, which takes the taps for both. The tick
 * is not held here: isSelected comes from the parent, and a change goes back to it through
 * onToggle.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { CheckBox } from '#/design_system/controls/check_box';
import styles from './duress_row.module.css';
import { DuressWallet } from './duress_wallet_row';

interface DuressWalletChoiceProps {
  readonly coin: CoinType;
  readonly title: string;
  readonly subtitle: string;
  readonly isSelected: boolean;
  readonly onToggle: () => void;
  readonly viewKey: string;
}

/** A wallet that can be ticked, anywhere on its row. */
export function DuressWalletChoice({ isSelected, onToggle, viewKey, ...wallet }: DuressWalletChoiceProps) {
  return (
    <label className={`${styles.row} ${styles.choice}`} data-key={viewKey} data-ripple>
      <DuressWallet {...wallet} />
      <CheckBox isChecked={isSelected} onChanged={onToggle} />
    </label>
  );
}
