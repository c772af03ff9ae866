import type { Asset } from '#/core/assets/asset';
import type { PaidAmount } from './paid_out';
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

interface TokenMoves {
  readonly before: readonly TokenBalance[];
  readonly after: readonly TokenBalance[];
  /** What the wallet pays in any case, also when as much comes in. */
  readonly paid: readonly PaidAmount[];
}

/** How many of the wallet's tokens go, as amounts below zero, and how many come. */
export function tokenChanges(
  moves: TokenMoves,
  wallet: string,
  tokens: readonly Asset[],
): readonly TokenChange[] {
  const former = totalsOf(moves.before, wallet);
  const later = totalsOf(moves.after, wallet);
  const paid = totalsOf(
    moves.paid.map((payment) => ({ ...payment, owner: wallet })),
    wallet,
  );
  return [...new Set([...former.keys(), ...later.keys(), ...paid.keys()])].flatMap((mint) => {
    const [had = 0n, has = 0n, pays = 0n] = [former, later, paid].map((totals) => totals.get(mint)?.amount);
    const { decimals = 0 } = later.get(mint) ?? former.get(mint) ?? paid.get(mint) ?? {};
    const coming = has - had + pays > 0n ? has - had + pays : 0n;
    return [has - had - coming, coming]
      .filter((amount) => amount !== 0n)
      .map((amount) => ({ amount, decimals, mint, asset: tokenFor(mint, tokens) }));
  });
}

/** By mint. The wallet may have several accounts for one. */
function totalsOf(
  balances: readonly Omit<TokenBalance, 'accountIndex'>[],
  wallet: string,
): ReadonlyMap<string, TokenTotal> {
  const totals = new Map<string, TokenTotal>();
  for (const { amount, decimals, mint, owner } of balances) {
    if (owner === wallet && mint !== null && amount !== null && decimals !== null) {
      totals.set(mint, { amount: (totals.get(mint)?.amount ?? 0n) + amount, decimals });
    }
  }
  return totals;
}
