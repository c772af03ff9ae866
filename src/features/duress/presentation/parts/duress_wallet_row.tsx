/*
 * Draws a wallet as logo, two texts and an optional trailing element. DuressWalletRow picks the
 * element around them, while DuressWallet holds the contents alone, so that another wrapper such
 * as a label can use them too.
 */
import type { ReactNode } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import styles from './duress_row.module.css';

interface DuressWalletRowProps {
  readonly coin: CoinType;
  readonly title: string;
  readonly subtitle: string;
  readonly trailing?: ReactNode;
  /** Makes the whole row a button. */
  readonly onTap?: () => void;
  readonly viewKey?: string;
}

export function DuressWalletRow(props: DuressWalletRowProps) {
  const { onTap, viewKey } = props;
  // Without a handler the row is a plain div, so it takes no focus and is not announced as a
  // button.
  if (!onTap) {
    return (
      <div className={styles.row} data-key={viewKey}>
        <DuressWallet {...props} />
      </div>
    );
  }
  return (
    <button type="button" className={styles.row} data-key={viewKey} data-ripple onClick={onTap}>
      <DuressWallet {...props} />
    </button>
  );
}

/** What is in the row, for one that is something else than a button. */
export function DuressWallet({ coin, title, subtitle, trailing }: DuressWalletRowProps) {
  // A fragment, so that these parts become direct children of whichever element wraps them.
  return (
    <>
      <img src={coinLogo(coin)} width={40} height={40} alt="" />
      <span className={styles.wallet}>
        <span className={styles.name}>{title}</span>
        <span className={styles.body}>{subtitle}</span>
      </span>
      {trailing}
    </>
  );
}
