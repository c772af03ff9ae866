import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { SolanaDappRefusal } from '../solana_dapp_refusal';
import type { OwnAccounts } from './own_accounts';
import { isWrappedSol, type TokenBalance, tokensAt } from './token_balance';

interface PaymentScope {
  readonly before: readonly TokenBalance[];
  readonly own: OwnAccounts;
  /** Of the calls that put deposits into new accounts. */
  readonly passedOn: readonly SolanaEffect[];
  readonly wallet: string;
}

/**
 * What a page's own instructions pay to others. A page can take as much out of what the wallet has elsewhere, such as in a
 * lending pool, and then its balances stay the same.
 */
export function paidOut(
  { accountKeys, effects }: SolanaDappTransaction,
  { before, own, passedOn, wallet }: PaymentScope,
): { readonly sol: bigint; readonly tokens: readonly TokenBalance[] } {
  const depositFor = (payer: string, account: string, lamports: bigint, place: number) =>
    payer === wallet && !own.holdsDeposit(account, place) ? lamports : 0n;
  const sol = effects.map((effect, place) => {
    switch (effect.kind) {
      case 'transfer':
        return effect.authority === wallet && !own.holdsSol(effect.destination, place) ? effect.lamports : 0n;
      case 'createAccount':
        return depositFor(effect.source, effect.newAccount, effect.lamports, place);
      default:
        return 0n;
    }
  });
  const deposits = passedOn.map((effect) => {
    switch (effect.kind) {
      case 'transfer':
        return depositFor(effect.authority, effect.destination, effect.lamports, effects.length);
      case 'createAccount':
        return depositFor(effect.source, effect.newAccount, effect.lamports, effects.length);
      default:
        return 0n;
    }
  });
  const paid = effects.flatMap((effect, place) => {
    if (
      effect.kind !== 'tokenTransfer' ||
      effect.authority !== wallet ||
      effect.amount === 0n ||
      own.has(effect.destination, place)
    ) {
      return [];
    }
    const { amount, destination, mint, source } = effect;
    // Also what somebody else lets the wallet spend: the account can be the wallet's own before the transaction arrives.
    const balance = own.tokenIn(source, place, mint) ?? own.tokenIn(destination, place, mint);
    if (balance === null || balance.decimals === null) {
      // It could be anything that the wallet has elsewhere, and no row could name it.
      throw new SolanaDappRefusal('malformed', source);
    }
    // Nobody knows of tokens that SOL was only for the time of a trade.
    const had = tokensAt(source, before, accountKeys)?.amount;
    return {
      ...balance,
      owner: wallet,
      amount,
      isSol: isWrappedSol(balance) && own.isClosed(source) && !had,
    };
  });
  return {
    sol: [...sol, ...deposits, ...paid.map(({ amount, isSol }) => (isSol ? amount : 0n))].reduce(
      (sum, lamports) => sum + lamports,
      0n,
    ),
    tokens: paid.filter(({ isSol }) => !isSol),
  };
}
