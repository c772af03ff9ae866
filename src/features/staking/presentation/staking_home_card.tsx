/*
 * Draws the staking entry of the home screen as one large button that shows what is staked, or an
 * invitation text when nothing is. It holds no state: the caller supplies the amount, the finished
 * dollar text and the wish to hide amounts, and handles the tap.
 */
import type { Asset } from '#/core/assets/asset';
import { amountText } from '#/core/money/amount_text';
import { hiddenAmount } from '#/core/money/hidden_amount';
import { ChevronRightIcon, SavingsIcon } from '#/design_system/icons/icons';
import { tint } from '#/design_system/theme/tint';
import { StakingMessages } from '#/l10n/staking_messages';
import styles from './staking_home_card.module.css';

interface StakingHomeCardProps {
  readonly asset: Asset;
  readonly staked: bigint;
  /** What is staked in dollars, where there is a price. */
  readonly fiatText: string | null;
  /** The user has hidden the amounts. */
  readonly hideAmounts: boolean;
  readonly onTap: () => void;
}

const fill = { background: tint(0xff14151f) };

/** What the wallet has staked, and the way to the stakes. */
export function StakingHomeCard({ asset, staked, fiatText, hideAmounts, onTap }: StakingHomeCardProps) {
  const { ticker } = asset;
  // Hiding replaces the number but keeps the ticker.
  const amount = hideAmounts ? `${hiddenAmount} ${ticker}` : amountText(staked, asset);
  // This looks at the real amount even when amounts are hidden, so a card with hidden amounts
  // still differs from an empty one. At zero the dollar line is left out too, whatever `fiatText`
  // holds.
  const hasStakes = staked > 0n;
  return (
    <button
      type="button"
      className={styles.card}
      style={fill}
      data-key="home_staking_card"
      data-ripple
      onClick={onTap}
    >
      <span className={styles.icon}>
        <SavingsIcon size={24} />
      </span>
      <span className={styles.figures}>
        <strong className={styles.title}>{StakingMessages.staking}</strong>
        {hasStakes && fiatText !== null && (
          <bdi className={styles.title}>{hideAmounts ? hiddenAmount : fiatText}</bdi>
        )}
        <span className={styles.detail}>
          {hasStakes ? StakingMessages.stakingCardStaked(amount) : StakingMessages.stakingCardEmpty(ticker)}
        </span>
      </span>
      <ChevronRightIcon size={18} className={styles.chevron} />
    </button>
  );
}
