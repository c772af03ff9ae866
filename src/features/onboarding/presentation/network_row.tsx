/*
 * Draws one network as a full button with a logo, a title and a mark at its end. It keeps no
 * state: the parent passes `isOpen` and changes it in `onTap`.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { AddIcon, ChevronRightIcon } from '#/design_system/icons/icons';
import { CoinMark } from '#/features/wallets/presentation/coin_mark';
import { NetworkMessages } from '#/l10n/network_messages';
import styles from './network_row.module.css';

interface NetworkRowProps {
  readonly title: string;
  readonly coin?: CoinType;
  /** The picture of a row without a coin. */
  readonly imageAsset?: string;
  /**
   * Disables the button, so `onTap` isn't called, and puts a label where the chevron would be.
   */
  readonly isComingSoon?: boolean;
  /** Whether what belongs to the row shows below it; left out when nothing does. */
  readonly isOpen?: boolean;
  readonly onTap?: () => void;
  /**
   * Ends up as the button's `data-key`.
   */
  readonly viewKey?: string;
}

/** The head of a chain's card. */
export function NetworkRow(props: NetworkRowProps) {
  const { title, isComingSoon = false, isOpen, onTap, viewKey } = props;
  return (
    <button
      type="button"
      className={styles.row}
      disabled={isComingSoon}
      aria-expanded={isOpen}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <Logo {...props} />
      <span className={styles.title}>{title}</span>
      {isComingSoon ? (
        <span className={styles.soon}>{NetworkMessages.soon}</span>
      ) : (
        <span className={styles.chevron} data-open={isOpen}>
          <ChevronRightIcon />
        </span>
      )}
    </button>
  );
}

/**
 * A coin goes before a picture, and with neither there is a plus sign. The picture has an empty
 * `alt` because the title beside it already names the row.
 */
function Logo({ coin, imageAsset }: Pick<NetworkRowProps, 'coin' | 'imageAsset'>) {
  if (coin) {
    return <CoinMark coin={coin} />;
  }
  return imageAsset ? (
    <img className={styles.logo} src={imageAsset} alt="" />
  ) : (
    <span className={styles.add}>
      <AddIcon />
    </span>
  );
}
