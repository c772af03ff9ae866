import type { Asset } from '#/core/assets/asset';
import type { SolanaDappSimulation } from '#/core/wallet/solana/dapp/solana_dapp_simulation';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { estimatedFee } from './estimated_fee';
import { isFixedAccount } from './is_fixed_account';
import { OwnAccounts } from './own_accounts';
import { paidOut } from './paid_out';
import { payeesIn } from './payees_in';
import { roomForOthers } from './room_for_others';
import type { SolanaTransactionReview } from './solana_transaction_review';
import { tableDepositsIn } from './table_deposits_in';
import { isWrappedSol, type TokenBalance, tokenBalanceOf, tokensAt } from './token_balance';
import { toldIn } from './told_in';
import { usesUnknownProgram } from './uses_unknown_program';

interface UntriedScope {
  /** What accounts have after the transactions before it, by address. */
  readonly earlier: ReadonlyMap<string, TokenBalance>;
  readonly tokens: readonly Asset[];
  readonly wallet: string;
}

/**
 * Of a transaction that may need those before it, such as an account that they open. No node can try it, so this is what its
 * own instructions say. Where a program that nobody knows has a part in it, all that leaves the wallet's account counts as
 * sent: that program may get it, and nobody knows what comes back.
 */
export function reviewUntried(
  transaction: SolanaDappTransaction,
  simulation: SolanaDappSimulation,
  { earlier, tokens, wallet }: UntriedScope,
): SolanaTransactionReview {
  const { accountKeys, effects, slot } = transaction;
  const now = simulation.preTokenBalances.map(tokenBalanceOf);
  // What is there already, a page can't make up: the others may never arrive.
  const balances = accountKeys.flatMap((address, accountIndex) => {
    const balance = now.find((one) => one.accountIndex === accountIndex) ?? earlier.get(address);
    return balance ? { ...balance, accountIndex } : [];
  });
  const scope = { before: balances, after: balances, wallet };
  const accounts = new OwnAccounts(transaction, { ...scope, allEffects: effects });
  const told = toldIn(transaction, { balances, effects, own: accounts, tokens, wallet });
  const isUnknown = told.usesUnknownProgram;
  /** Tokens that are the wallet's for good. Other accounts can be opened anew for somebody else by this very transaction. */
  const lastingTokens = (address: string) => {
    const tokensThere = tokensAt(address, balances, accountKeys);
    const isLasting = tokensThere?.owner === wallet && isFixedAccount(address, tokensThere);
    return isLasting && !isUnknown && !usesUnknownProgram(transaction, address) ? tokensThere : null;
  };
  const holdsSol = (address: string) => {
    const tokensThere = lastingTokens(address);
    return address === wallet || (tokensThere !== null && isWrappedSol(tokensThere));
  };
  const own = {
    has: (address: string) => address === wallet || lastingTokens(address) !== null,
    holdsSol,
    holdsDeposit: holdsSol, // No row tells of deposits that nobody has tried.
    isClosed: () => false,
    tokenIn: accounts.tokenIn.bind(accounts),
  };
  const paid = paidOut(transaction, { ...scope, own, passedOn: tableDepositsIn(transaction) });
  const total = paid.map((payment) => ({ ...payment, payee: '' }));
  const sends = payeesIn(total, tokens).toSorted(
    (one, other) => Number(one.mint !== null) - Number(other.mint !== null),
  );
  return {
    ...told,
    sends,
    taken: isUnknown ? sends : [],
    payees: isUnknown ? [] : payeesIn(paid, tokens),
    receives: [],
    unstaked: 0n,
    fee: slot === 0 ? estimatedFee(transaction) : null,
    accountSetup: 0n,
    roomForOthers: roomForOthers(transaction, { after: [], calledEffects: [], postBalances: [], wallet }),
    mayBringLess: false,
    isUntried: true,
  };
}
