/*
 * Sums up what part of a wallet's funds is locked, by asset and by dollar value, and how many
 * blocks the slowest transfer lacks. Amounts come from the balances and the blocks from the
 * transfers, so a lock that no transfer explains still gives a summary, with a null sample.
 */
import type { AssetBalance } from '../assets/asset_balance';
import { usdValueOf } from '../assets/usd_value_of';
import type { WalletTransfer } from '../wallet/wallet_transfer';
import { AssetPortion, LockedBalanceSummary, PendingUnlockSample } from './locked_balance_summary';
import type { Settlement } from './settlement_of';

interface WalletFunds {
  /** Those that the user sees. */
  readonly balances: readonly AssetBalance[];
  readonly settlement: Pick<Settlement, 'spendableAt' | 'secondsPerBlock'>;
  readonly transfers: readonly WalletTransfer[];
  /** Since when the slowest of the transfers has had its confirmations. */
  readonly sampledAt: Date | null;
  /** Dollars by asset id. */
  readonly prices: ReadonlyMap<string, number>;
}

/** Null when nothing is locked. */
export function computeLockedBalanceSummary(funds: WalletFunds): LockedBalanceSummary | null {
  const { balances, settlement, prices } = funds;
  const locked = portionsOf(balances, ({ total, unlocked }) => total - unlocked);
  if (locked.length === 0) {
    return null;
  }
  // An asset of unknown value counts as 0 dollars: it is still listed, but adds nothing to the
  // share.
  const worthOf = ({ asset, amount }: AssetPortion) => usdValueOf({ asset, total: amount }, prices) ?? 0;
  const worthOfAll = (portions: readonly AssetPortion[]) =>
    portions.reduce((sum, portion) => sum + worthOf(portion), 0);
  const byWorth = (a: AssetPortion, b: AssetPortion) => worthOf(b) - worthOf(a);

  const everything = portionsOf(balances, ({ total }) => total);
  return new LockedBalanceSummary({
    lockedShareText: shareText(worthOfAll(locked), worthOfAll(everything)),
    locked: locked.toSorted(byWorth),
    unlocked: portionsOf(balances, ({ unlocked }) => unlocked).toSorted(byWorth),
    confirmationsRequired: settlement.spendableAt,
    secondsPerBlock: settlement.secondsPerBlock,
    sample: sampleOf(funds),
  });
}

/**
 * Amounts of 0 or less are dropped, so an empty list of locked portions means that nothing is
 * locked.
 */
function portionsOf(
  balances: readonly AssetBalance[],
  amountOf: (balance: AssetBalance) => bigint,
): readonly AssetPortion[] {
  return balances
    .map((balance) => new AssetPortion({ asset: balance.asset, amount: amountOf(balance) }))
    .filter(({ amount }) => amount > 0n);
}

function shareText(locked: number, total: number): string {
  // Without prices both sums are 0, and 0 / 0 would show as "NaN%".
  if (locked <= 0 || total <= 0) {
    return '';
  }
  const percent = (locked / total) * 100;
  if (percent < 1) {
    return '<1%';
  }
  // From 99.5 on rounding would give 100, which is kept for funds whose whole value is locked: 996
  // of 1000 shows 99%.
  if (percent < 99.5) {
    return `${Math.round(percent)}%`;
  }
  return locked < total ? '99%' : '100%';
}

function sampleOf({ transfers, settlement, sampledAt }: WalletFunds): PendingUnlockSample | null {
  const missing = transfers
    .map(({ confirmations }) => settlement.spendableAt - confirmations)
    .filter((blocks) => blocks > 0);
  // The empty list has to be caught here, as `Math.max()` of nothing is -Infinity.
  if (sampledAt === null || missing.length === 0) {
    return null;
  }
  return new PendingUnlockSample({
    blocksMissing: Math.max(...missing),
    pendingCount: missing.length,
    since: sampledAt,
  });
}
