import type { SolanaEffect } from '../effects/solana_effect';
import { isWrappedSol, type TokenBalance } from './token_balance';

interface PaymentScope {
  readonly accountKeys: readonly string[];
  readonly before: readonly TokenBalance[];
  readonly after: readonly TokenBalance[];
  /** Also those of the calls that programs make. */
  readonly allEffects: readonly SolanaEffect[];
  readonly wallet: string;
}

/**
 * What a page's own instructions pay to others. A page can take as much out of what the wallet has elsewhere, such as in a
 * lending pool, and then its balances stay the same.
 */
export function paidOut(
  effects: readonly SolanaEffect[],
  { accountKeys, after, allEffects, before, wallet }: PaymentScope,
): { readonly sol: bigint; readonly tokens: readonly TokenBalance[] } {
  const balanceOf = (balances: readonly TokenBalance[], address: string) =>
    balances.find(({ accountIndex }) => accountKeys[accountIndex ?? -1] === address);
  /** It comes back when the account is closed, unless that has spent it before it held tokens. */
  const comesBack = (address: string) =>
    allEffects.some(
      (effect) =>
        effect.kind === 'close' &&
        effect.account === address &&
        effect.authority === wallet &&
        effect.destination === wallet,
    ) && !allEffects.some((effect) => effect.kind === 'transfer' && effect.authority === address);
  const ownAt = (address: string) => {
    const balance = balanceOf(after, address);
    return balance?.owner === wallet ? balance : null;
  };
  const isOwn = (address: string) => ownAt(address) !== null || comesBack(address);
  const holdsSol = (address: string) => {
    const own = ownAt(address);
    return address === wallet || comesBack(address) || (own !== null && isWrappedSol(own));
  };

  const sol = effects.map((effect) => {
    switch (effect.kind) {
      case 'transfer':
        return effect.authority === wallet && !holdsSol(effect.destination) ? effect.lamports : 0n;
      case 'createAccount':
        return effect.source === wallet && !isOwn(effect.newAccount) ? effect.lamports : 0n;
      default:
        return 0n;
    }
  });
  const paid = effects.flatMap((effect) => {
    if (effect.kind !== 'tokenTransfer' || effect.authority !== wallet || isOwn(effect.destination)) {
      return [];
    }
    const { amount, destination, source } = effect;
    const from = balanceOf(before, source) ?? balanceOf(after, source);
    const balance = from ?? balanceOf(after, destination) ?? balanceOf(before, destination);
    // The wallet may also spend what somebody else allows it to.
    if (!balance || (from?.owner ?? wallet) !== wallet) {
      return [];
    }
    // Nobody knows of tokens that SOL was only for the time of a trade.
    const isSol = isWrappedSol(balance) && comesBack(source) && !balanceOf(before, source)?.amount;
    return { ...balance, owner: wallet, amount, isSol };
  });
  return {
    sol: [...sol, ...paid.map(({ amount, isSol }) => (isSol ? amount : 0n))].reduce(
      (sum, lamports) => sum + lamports,
      0n,
    ),
    tokens: paid.filter(({ isSol }) => !isSol),
  };
}
