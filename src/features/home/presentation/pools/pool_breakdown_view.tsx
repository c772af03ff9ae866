/*
 * Lists a coin's funds by pool, with a total of the shielded ones and, if offered, a button that
 * shields the transparent rest. It keeps no state: the balances come in as properties, and taps go
 * back out through `shield.start` and `onClose`. One list of pools decides the rows, their order
 * and what is added up.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import type { PoolName } from '#/core/wallet/pool_name';
import { GlassButton } from '#/design_system/controls/glass_button';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { ShieldIcon } from '#/design_system/icons/icons';
import { HomeMessages } from '#/l10n/home_messages';
import { PoolMessages } from '#/l10n/pool_messages';
import { amountMask } from '../amount_mask';
import sheet from '../sheet.module.css';
import { SheetRow } from '../sheet_row';
import styles from './pool_breakdown_view.module.css';

interface PoolBreakdownViewProps {
  readonly coin: CoinType;
  /**
   * A pool without an entry counts as empty.
   */
  readonly poolBalances: ReadonlyMap<PoolName, bigint>;
  /** Transparent funds that can be shielded, however few. */
  readonly unshieldedBalance: bigint;
  /**
   * Masks every amount, zeros too. The warning on the transparent row stays.
   */
  readonly hideAmounts: boolean;
  /** Left out when there is too little to shield. */
  readonly shield?: { readonly isBusy: boolean; start(): void };
  readonly onClose: () => void;
}

/**
 * A pool that is not listed here gets no row and is left out of the total as well, so a new pool
 * has to be added to this list.
 */
const pools: readonly (readonly [name: PoolName, label: string])[] = [
  ['transparent', PoolMessages.poolTransparent],
  ['sapling', PoolMessages.poolSapling],
  ['orchard', PoolMessages.poolOrchard],
  ['ironwood', PoolMessages.poolIronwood],
];

export function PoolBreakdownView({
  coin,
  poolBalances,
  unshieldedBalance,
  hideAmounts,
  shield,
  onClose,
}: PoolBreakdownViewProps) {
  // Goes through the fixed list and not the map, so an empty map still gives all four rows, each
  // with zero.
  const amounts = pools.map(([name, label]) => ({ name, label, amount: poolBalances.get(name) ?? 0n }));
  // Everything but the transparent pool. With 200,000 transparent and 123,400,000,000 in orchard,
  // the total is 123,400,000,000, which is shown as "1,234 ZEC".
  const shieldedTotal = amounts
    .filter(({ name }) => name !== 'transparent')
    .reduce((sum, { amount }) => sum + amount, 0n);
  // Rows and total share this one function, so no amount can slip past the mask.
  const text = (amount: bigint) => (hideAmounts ? amountMask : amountText(amount, coin));
  return (
    <>
      <h2 className="title-large">{PoolMessages.poolBreakdownTitle}</h2>
      <p className={styles.body}>{PoolMessages.poolBreakdownBody}</p>
      <dl className={styles.pools}>
        {amounts.map(({ name, label, amount }) => (
          <SheetRow
            key={name}
            label={label}
            value={text(amount)}
            isWarning={name === 'transparent' && unshieldedBalance > 0n}
            viewKey={`pool_row_${name}`}
          />
        ))}
      </dl>
      <hr />
      <dl className={styles.total}>
        <SheetRow
          label={PoolMessages.poolShieldedTotal}
          value={text(shieldedTotal)}
          isTotal
          viewKey="pool_row_shielded_total"
        />
      </dl>
      <p className="body-small">{PoolMessages.poolBreakdownNote}</p>
      <div className={sheet.actions}>
        {shield && (
          <ZareriCtaButton
            label={PoolMessages.shieldTransparentFunds}
            leadingSvg={<ShieldIcon size={22} />}
            onPressed={shield.isBusy ? undefined : () => shield.start()}
            viewKey="pool_breakdown_shield"
          />
        )}
        <GlassButton label={HomeMessages.gotIt} variant="secondary" expand onPressed={onClose} />
      </div>
    </>
  );
}
