import type { SolanaEffect } from '../effects/solana_effect';
import { depositIn, type TokenBalance } from './token_balance';

interface ReleaseScope {
  readonly accountKeys: readonly string[];
  readonly before: readonly TokenBalance[];
  readonly after: readonly TokenBalance[];
  readonly preBalances: readonly bigint[];
  readonly postBalances: readonly bigint[];
  readonly wallet: string;
}

/**
 * SOL that was the wallet's already and comes back to it: out of its stakes, and the deposits of its token accounts and of
 * code that it uploaded. A page can send it on at once, and the wallet's balance is the same as before.
 */
export function releasedSol(
  effects: readonly SolanaEffect[],
  { accountKeys, after, before, postBalances, preBalances, wallet }: ReleaseScope,
): bigint {
  const withdrawn = effects.map((effect) =>
    effect.kind === 'stakeWithdraw' && effect.destination === wallet ? effect.lamports : 0n,
  );
  const deposits = before.map(({ accountIndex, owner }) => {
    const ownDeposit = (tokens: readonly TokenBalance[], balances: readonly bigint[]) => {
      // An account that was closed can have SOL again, and then it is somebody else's.
      const own = tokens.find((balance) => balance.accountIndex === accountIndex && balance.owner === wallet);
      return own ? depositIn(own, balances) : 0n;
    };
    const released = ownDeposit(before, preBalances) - ownDeposit(after, postBalances);
    return owner === wallet && released > 0n ? released : 0n;
  });
  const emptied = new Set(effects.flatMap((effect) => accountsEmptiedBy(effect, wallet)));
  const others = [...emptied].map((account) => {
    const place = accountKeys.indexOf(account);
    const released = (preBalances[place] ?? 0n) - (postBalances[place] ?? 0n);
    const isCounted = before.some(({ accountIndex }) => accountIndex === place);
    return isCounted || released < 0n ? 0n : released;
  });
  return [...withdrawn, ...deposits, ...others].reduce((sum, lamports) => sum + lamports, 0n);
}

function accountsEmptiedBy(effect: SolanaEffect, wallet: string): readonly string[] {
  if ((effect.kind !== 'close' && effect.kind !== 'upgrade') || effect.authority !== wallet) {
    return [];
  }
  return [effect.kind === 'close' ? effect.account : effect.upload];
}
