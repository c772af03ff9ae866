import { memo } from 'react';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { hiddenAmount } from '#/core/money/hidden_amount';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { AmountText } from '#/design_system/figures/amount_text';
import { HomeMessages } from '#/l10n/home_messages';
import { equals } from '#/toolkit/equality';
import styles from './asset_card_row.module.css';

const noBreakSpace = '\u00a0';

interface AssetCardRowProps {
  readonly balance: AssetBalance;
  /** In dollars, where there is a price. */
  readonly fiat: string | null;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  /** Nobody knows the amount yet. */
  readonly isUnread: boolean;
}

/** Drawn anew only when it says something else: a wallet can list hundreds, and reads its balances all the time. */
export const AssetCardRow = memo(function AssetCardRow({
  balance,
  fiat,
  hidden,
  isUnread,
}: AssetCardRowProps) {
  const { asset, total } = balance;
  // On the narrowest phones it has a line of its own, whose room is there before.
  const value = isUnread ? noBreakSpace : fiat && (hidden ? hiddenAmount : fiat);
  return (
    <div className={styles.row} data-key={`home_asset_${asset.id}`}>
      <span className={styles.logo}>
        <AssetLogo asset={asset} size={52} />
      </span>
      <div className={styles.figures}>
        <div className={styles.texts}>
          <bdi className={styles.name}>{asset.name}</bdi>
          {isUnread ? (
            <span className={styles.amount}>{HomeMessages.unknownAmount}</span>
          ) : (
            <AmountText
              amount={total}
              asset={asset}
              suffix={` ${asset.ticker}`}
              hidden={hidden}
              className={styles.amount}
            />
          )}
        </div>
        {value !== null && (
          // A new one each time: a longer one begins further left, and nothing is to move.
          <bdi key={value} className={styles.fiat}>
            {value}
          </bdi>
        )}
      </div>
    </div>
  );
}, equals);
