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
  /** It comes back when the account is closed, unless somebody else has had the account, or what was in it. */
  const comesBack = (address: string) => {
    const ends = allEffects.filter(
      (effect) =>
        ((effect.kind === 'close' || effect.kind === 'setAuthority') && effect.account === address) ||
        (effect.kind === 'transfer' && effect.authority === address),
    );
    const isReturn = (effect: SolanaEffect) =>
      effect.kind === 'close' && effect.authority === wallet && effect.destination === wallet;
    return ends.length > 0 && ends.every(isReturn);
  };
  const ownAt = (address: string) => {
    const balance = balanceOf(after, address);
    return balance?.owner === wallet ? balance : null;
  };
  const isOwn = (address: string) => address === wallet || ownAt(address) !== null || comesBack(address);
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
    // Also what somebody else lets the wallet spend: the account can be the wallet's own before the transaction arrives.
    const balance =
      balanceOf(before, source) ??
      balanceOf(after, source) ??
      balanceOf(after, destination) ??
      balanceOf(before, destination);
    if (!balance) {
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
