import { ChevronDownIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './swap_source_wallet_row.module.css';

interface SwapSourceWalletRowProps {
  /** Who pays. */
  readonly name: string;
  /** Left out: there is nobody else. */
  readonly onSwitch?: () => void;
}

/** Names the wallet that pays, below the title of the page. */
export function SwapSourceWalletRow({ name, onSwitch }: SwapSourceWalletRowProps) {
  const content = (
    <>
      <span>{SwapFormMessages.from}</span>
      <bdi className={styles.name}>{name}</bdi>
      {onSwitch && <ChevronDownIcon size={14} className={styles.chevron} />}
    </>
  );
  return onSwitch ? (
    <button
      type="button"
      className={styles.row}
      aria-haspopup="dialog"
      data-key="swap_source_wallet"
      data-ripple
      onClick={onSwitch}
    >
      {content}
    </button>
  ) : (
    <p className={styles.row} data-key="swap_source_wallet">
      {content}
    </p>
  );
}
