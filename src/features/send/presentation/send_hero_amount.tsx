import type { Asset } from '#/core/assets/asset';
import { AmountText } from '#/design_system/figures/amount_text';
import styles from './send_hero_amount.module.css';

interface SendHeroAmountProps {
  readonly amount: bigint;
  readonly asset: Asset;
  /** The style of the figure. */
  readonly className: string;
  /** Its value in dollars. */
  readonly approx?: string | null;
  /** Between the figure and the line below it. */
  readonly gap: number;
  readonly viewKey?: string;
}

/** The amount that a screen is about, with its unit below. */
export function SendHeroAmount({ amount, asset, className, approx, gap, viewKey }: SendHeroAmountProps) {
  return (
    <div className={styles.hero} style={{ gap }} data-key={viewKey}>
      <AmountText amount={amount} asset={asset} className={className} autoShrink />
      <span className={styles.unit}>
        <strong className={styles.ticker}>{asset.ticker}</strong>
        {approx && (
          <>
            {' · '}
            <span className={styles.approx}>{approx}</span>
          </>
        )}
      </span>
    </div>
  );
}
