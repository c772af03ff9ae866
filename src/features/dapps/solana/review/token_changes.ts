import type { Asset } from '#/core/assets/asset';
import type { TokenBalance } from './token_balance';
import { tokenFor } from './token_for';

interface TokenTotal {
  readonly amount: bigint;
  readonly decimals: number;
}

interface TokenChange extends TokenTotal {
  readonly mint: string;
  readonly asset: Asset | null;
}

/** By how much the wallet's tokens become more, or less when below zero. Those that stay the same are left out. */
export function tokenChanges(
  before: readonly TokenBalance[],
  after: readonly TokenBalance[],
  wallet: string,
  tokens: readonly Asset[],
): readonly TokenChange[] {
  const [former, later] = [totalsOf(before, wallet), totalsOf(after, wallet)];
  return [...new Set([...former.keys(), ...later.keys()])].flatMap((mint) => {
    const amount = (later.get(mint)?.amount ?? 0n) - (former.get(mint)?.amount ?? 0n);
    const { decimals = 0 } = later.get(mint) ?? former.get(mint) ?? {};
    return amount === 0n ? [] : { amount, decimals, mint, asset: tokenFor(mint, tokens) };
  });
}

/** By mint. The wallet may have several accounts for one. */
function totalsOf(balances: readonly TokenBalance[], wallet: string): ReadonlyMap<string, TokenTotal> {
  const totals = new Map<string, TokenTotal>();
  for (const { amount, decimals, mint, owner } of balances) {
    if (owner === wallet && mint !== null && amount !== null && decimals !== null) {
      totals.set(mint, { amount: (totals.get(mint)?.amount ?? 0n) + amount, decimals });
    }
  }
  return totals;
}
