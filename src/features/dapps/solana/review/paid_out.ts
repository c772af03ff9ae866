import { CoinType } from '#/core/coins/coin_type';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { SolanaDappRefusal } from '../solana_dapp_refusal';
import { largestDeposit } from './account_setup_in';
import { isFixedAccount } from './is_fixed_account';
import type { OwnAccounts } from './own_accounts';
import { stakeHolderOf } from './stake_holder_of';
import { isWrappedSol, type TokenBalance, tokensAt } from './token_balance';

interface PaymentScope {
  readonly before: readonly TokenBalance[];
  readonly after: readonly TokenBalance[];
  readonly own: Pick<OwnAccounts, 'has' | 'holdsDeposit' | 'holdsSol' | 'isClosed' | 'tokenIn'>;
  /** Of the calls that put deposits into new accounts. */
  readonly passedOn: readonly SolanaEffect[];
  readonly wallet: string;
}

export interface PaidAmount {
  readonly amount: bigint;
  readonly decimals: number;
  /** Null for SOL. */
  readonly mint: string | null;
  /** A wallet, or an account that nobody has for good. Null: it is the deposit of an account, or is destroyed. */
  readonly payee: string | null;
}

/**
 * What a page's own instructions pay to others. A page can take as much out of what the wallet has elsewhere, such as in a
 * lending pool, and then its balances stay the same.
 */
export function paidOut(
  transaction: SolanaDappTransaction,
  { after, before, own, passedOn, wallet }: PaymentScope,
): readonly PaidAmount[] {
  const { accountKeys, effects } = transaction;
  const { decimals: solDecimals } = CoinType.solana;
  const solFor = (payee: string | null, amount: bigint) =>
    amount > 0n ? [{ payee, amount, mint: null, decimals: solDecimals }] : [];
  const depositFor = (payer: string, account: string, lamports: bigint, place: number) => {
    if (payer !== wallet || own.holdsSol(account, place)) {
      return 0n;
    }
    // What no account needs can be frozen in there.
    const kept = own.holdsDeposit(account, place) ? largestDeposit : 0n;
    return lamports > kept ? lamports - kept : 0n;
  };
  /** Others can close an account and open it anew for themselves, until the transaction arrives. */
  const holderOf = (account: string) => {
    const tokens = tokensAt(account, after, accountKeys) ?? tokensAt(account, before, accountKeys);
    return (tokens && isFixedAccount(account, tokens) && tokens.owner) || account;
  };
  const paid = effects.flatMap((effect, place): readonly PaidAmount[] => {
    switch (effect.kind) {
      case 'transfer': {
        const isPaid = effect.authority === wallet && !own.holdsSol(effect.destination, place);
        return solFor(effect.destination, isPaid ? effect.lamports : 0n);
      }
      case 'createAccount': {
        const { lamports, newAccount, source } = effect;
        const isOwn = own.holdsDeposit(newAccount, place);
        const holder = isOwn ? null : stakeHolderOf(transaction, newAccount, wallet);
        return solFor(holder, depositFor(source, newAccount, lamports, place));
      }
      case 'tokenTransfer': {
        const { amount, authority, destination, mint: named, source } = effect;
        if (authority !== wallet || amount === 0n || own.has(destination, place)) {
          return [];
        }
        // Also what somebody else lets the wallet spend: the account can be the wallet's own before the transaction arrives.
        const balance = own.tokenIn(source, place, named) ?? own.tokenIn(destination, place, named);
        if (balance === null || balance.decimals === null) {
          // It could be anything that the wallet has elsewhere, and no row could name it.
          throw new SolanaDappRefusal('malformed', source);
        }
        // Nobody knows of tokens that SOL was only for the time of a trade.
        const had = tokensAt(source, before, accountKeys)?.amount;
        const isSol = isWrappedSol(balance) && own.isClosed(source) && !had;
        const { decimals, mint } = balance;
        const payee = destination === mint ? null : holderOf(destination);
        return [{ amount, decimals, mint: isSol ? null : mint, payee }];
      }
      default:
        return [];
    }
  });
  const deposits = passedOn.flatMap((effect) => {
    switch (effect.kind) {
      case 'transfer':
        return solFor(
          null,
          depositFor(effect.authority, effect.destination, effect.lamports, effects.length),
        );
      case 'createAccount':
        return solFor(null, depositFor(effect.source, effect.newAccount, effect.lamports, effects.length));
      default:
        return [];
    }
  });
  return [...paid, ...deposits];
}
