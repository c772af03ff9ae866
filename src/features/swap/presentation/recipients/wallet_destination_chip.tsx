import { ChevronDownIcon, WalletIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { shortenSwapAddress } from './shorten_swap_address';
import styles from './wallet_destination_chip.module.css';

interface WalletDestinationChipProps {
  readonly address: string;
  /** Lets the coins go into another wallet. Left out: there is none, or nobody may see it. */
  readonly onSwitch?: () => void;
}

/** The open wallet, into which the coins go. */
export function WalletDestinationChip({ address, onSwitch }: WalletDestinationChipProps) {
  const content = (
    <>
      <WalletIcon size={20} className={styles.accented} />
      <span className={styles.text}>
        {SwapFormMessages.to}: <bdi>{shortenSwapAddress(address)}</bdi>
      </span>
      {onSwitch && <ChevronDownIcon size={20} className={styles.accented} />}
    </>
  );
  if (!onSwitch) {
    return <div className={styles.chip}>{content}</div>;
  }
  return (
    <button
      type="button"
      className={styles.chip}
      aria-haspopup="dialog"
      data-key="swap_destination_wallet_switch"
      data-ripple
      onClick={onSwitch}
    >
      {content}
    </button>
  );
}
