/*
 * Shows one amount in large type under a label supplied by the caller, with its approximate value
 * in dollars below. The amount is in the asset's smallest unit, and the asset comes from the
 * session rather than from the caller.
 */
import type { ReactNode } from 'react';
import { AmountText } from '#/design_system/figures/amount_text';
import { sessionStakingAsset } from '../domain/session_staking_asset';
import styles from './staking_figure.module.css';
import { stakingApproxUsd } from './staking_texts';

interface StakingFigureProps {
  readonly label: ReactNode;
  readonly amount: bigint;
  readonly usdPrice: number | null;
  readonly viewKey: string;
}

/** The amount that a screen is about. */
export function StakingFigure({ label, amount, usdPrice, viewKey }: StakingFigureProps) {
  const asset = sessionStakingAsset();
  // An amount of zero gets no dollar line, even where a price is known.
  const approx = amount > 0n ? stakingApproxUsd(amount, usdPrice) : null;
  return (
    <div className={styles.figure}>
      {label}
      <div className={styles.amount} data-key={viewKey}>
        <AmountText
          amount={amount}
          asset={asset}
          suffix={` ${asset.ticker}`}
          autoShrink
          className="headline-large"
        />
      </div>
      {approx && <bdi className={styles.approx}>{approx}</bdi>}
    </div>
  );
}
