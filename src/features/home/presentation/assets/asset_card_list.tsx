import { useState } from 'react';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import type { UsdPrices } from '#/core/prices/price_service';
import { ReorderableList } from '#/design_system/controls/reorderable_list';
import { ChevronDownIcon, ChevronRightIcon, ChevronUpIcon } from '#/design_system/icons/icons';
import { tint } from '#/design_system/theme/tint';
import { HomeMessages } from '#/l10n/home_messages';
import styles from './asset_card_list.module.css';
import { AssetCardRow } from './asset_card_row';

interface AssetCardListProps {
  /** In the order of the rows. */
  readonly balances: readonly AssetBalance[];
  readonly prices: UsdPrices;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  /** Nobody knows the amounts yet. */
  readonly isUnread?: boolean;
  /** What the last row does. Left out: there is no such row. */
  readonly onManage?: () => void;
  readonly manageLabel?: string;
  /** Gets the ids of all assets. Left out: the rows stay where they are. */
  readonly onReorder?: (order: readonly string[]) => void;
  readonly onDragStart?: () => void;
}

/** So many rows show until the user wants to see all. */
const fewest = 3;
/** A row does nothing but move. */
const handle = { role: 'button', tabIndex: 0, 'aria-haspopup': 'menu', 'data-drag-handle': true } as const;
const fill = { background: tint(0xff14151f) };

/** What the wallet holds, asset by asset. */
export function AssetCardList({
  balances,
  prices,
  hidden,
  isUnread = false,
  onManage,
  manageLabel = HomeMessages.manageAssets,
  onReorder,
  onDragStart,
}: AssetCardListProps) {
  const [isExpanded, setExpanded] = useState(false);
  if (balances.length === 0) {
    return null;
  }
  const ExpandIcon = isExpanded ? ChevronUpIcon : ChevronDownIcon;
  return (
    <div className={styles.card} style={fill} data-key="home_assets">
      <ReorderableList
        items={isExpanded ? balances : balances.slice(0, fewest)}
        keyOf={({ asset }) => asset.id}
        gap={0}
        onLift={onDragStart}
        onReorder={(shown) => onReorder?.(orderWith(shown, balances))}
        renderItem={(balance) => (
          <div className={styles.asset} {...(onReorder && balances.length > 1 && handle)}>
            <AssetCardRow
              balance={balance}
              fiat={isUnread ? null : dollarText(balance, prices)}
              hidden={hidden}
              isUnread={isUnread}
            />
          </div>
        )}
      />
      {balances.length > fewest && (
        <button
          type="button"
          className={styles.expand}
          aria-expanded={isExpanded}
          data-key="home_assets_expand"
          data-ripple
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? HomeMessages.showLess : HomeMessages.walletShowMoreAssets(balances.length - fewest)}
          <ExpandIcon size={18} />
        </button>
      )}
      {onManage && (
        <button
          type="button"
          className={styles.manage}
          data-key="home_manage_assets"
          data-ripple
          onClick={onManage}
        >
          {manageLabel}
          <ChevronRightIcon size={18} />
        </button>
      )}
    </div>
  );
}

/** Null without a price. */
function dollarText(balance: AssetBalance, prices: UsdPrices): string | null {
  const value = usdValueOf(balance, prices);
  return value === null ? null : FiatFormatter.usd(value);
}

/** Those that were not shown keep their places after the others. */
function orderWith(shown: readonly AssetBalance[], all: readonly AssetBalance[]): readonly string[] {
  return [...new Set([...shown, ...all].map(({ asset }) => asset.id))];
}
