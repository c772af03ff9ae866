/*
 * Shows a coin as a chip with its logo, name and an optional count. With a tap handler it is a
 * button, without one a plain span, so that nothing that can't be pressed is offered to keyboards
 * and screen readers.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import styles from './contact_chain_chip.module.css';

interface ContactChainChipProps {
  readonly coin: CoinType;
  readonly isSelected: boolean;
  /** Behind the name. */
  readonly count?: string;
  /** Left out: there is nothing to choose. */
  readonly onTap?: () => void;
  readonly viewKey?: string;
}

export function ContactChainChip({ coin, isSelected, count, onTap, viewKey }: ContactChainChipProps) {
  const face = (
    <>
      <img className={styles.logo} src={coinLogo(coin)} alt="" />
      {count === undefined ? coin.displayName : `${coin.displayName} ${count}`}
    </>
  );
  if (!onTap) {
    return (
      <span className={styles.chip} data-selected={isSelected} data-key={viewKey}>
        {face}
      </span>
    );
  }
  return (
    <button
      type="button"
      className={styles.chip}
      aria-pressed={isSelected}
      data-selected={isSelected}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      {face}
    </button>
  );
}
