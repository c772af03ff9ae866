import type { AssetBalance } from './asset_balance';
import { compareTickers } from './compare_tickers';
import { usdValueOf } from './usd_value_of';
import { VerifiedAssets } from './verified_assets';

const firstIds: readonly string[] = [VerifiedAssets.tdUsd.id, VerifiedAssets.zano.id];

/**
 * Balances as the home screen lists them: in the user's order, and what that doesn't name (all, while it is empty) by
 * dollar value. `prices` are dollars by asset id.
 */
export function orderHomeAssets(
  storedOrder: readonly string[],
  prices: ReadonlyMap<string, number>,
  balances: readonly AssetBalance[],
): readonly AssetBalance[] {
  const worths = new Map(balances.map((balance) => [balance, usdValueOf(balance, prices)]));
  // Below every real value: what has no price comes last.
  const worthOf = (balance: AssetBalance) => worths.get(balance) ?? -1;
  const byValue = [...balances].sort(
    (a, b) => worthOf(b) - worthOf(a) || rankOf(a) - rankOf(b) || compareTickers(a.asset, b.asset),
  );

  const ids = [...new Set(storedOrder)];
  const ordered = ids.flatMap((id) => byValue.filter(({ asset }) => asset.id === id));
  for (const balance of byValue.filter(({ asset }) => !ids.includes(asset.id))) {
    const next = ordered.findIndex((other) => worthOf(other) < worthOf(balance));
    ordered.splice(next === -1 ? ordered.length : next, 0, balance);
  }
  return ordered;
}

function rankOf({ asset }: AssetBalance): number {
  const rank = firstIds.indexOf(asset.id);
  return rank === -1 ? firstIds.length : rank;
}
