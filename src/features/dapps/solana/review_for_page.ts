import type { Asset } from '#/core/assets/asset';
import type { SolanaDappTrial } from '#/core/wallet/solana/dapp/solana_dapp_reads';
import { askWallet } from '../frame/ask_wallet';
import {
  decodeSolanaDappTransaction,
  parseSolanaDappTransaction,
  type SolanaDappTransaction,
} from './decode_solana_dapp_transaction';
import { reviewSolanaDappTransaction } from './review/review_solana_dapp_transaction';
import type { SolanaTransactionReview } from './review/solana_transaction_review';
import { type TokenBalance, tokenBalanceOf } from './review/token_balance';
import type { SolanaCall } from './solana_dapp_wallet';
import { solanaErrorOf } from './solana_error_of';

export interface ReviewedTransaction {
  readonly bytes: Uint8Array;
  readonly blockhash: string;
  readonly review: SolanaTransactionReview;
  /** Accounts that aren't there without it. */
  readonly opened: readonly string[];
  /** What its accounts have afterwards, by address. */
  readonly tokensAfter: ReadonlyMap<string, TokenBalance>;
}

/** What a transaction can need, and no node knows of yet. */
export interface EarlierTransactions {
  /** The page has had them signed. They may have arrived, or never will. */
  readonly signed: readonly ReviewedTransaction[];
  /** The page wants them signed together with this one. */
  readonly together: readonly ReviewedTransaction[];
}

/** Has a node try it out. Throws a `SolanaDappRefusal` for what the wallet never signs, or an `EthRpcError`. */
export async function reviewForPage(
  call: SolanaCall,
  bytes: Uint8Array,
  tokens: readonly Asset[],
  earlier: EarlierTransactions,
): Promise<ReviewedTransaction> {
  const { address } = call;
  const wire = parseSolanaDappTransaction(bytes, address);
  const tables = await askWallet(
    call,
    (wallet) => wallet.readLookupTables(wire.message.tables),
    solanaErrorOf,
  );
  const transaction = decodeSolanaDappTransaction(wire, tables, address);
  const trial = await askWallet(
    call,
    (wallet) => wallet.simulateDappTransaction(transaction.accountKeys, bytes),
    solanaErrorOf,
  );
  const needed = (await mayNeed(call, transaction, trial, earlier))
    ? new Map([...earlier.signed, ...earlier.together].flatMap(({ tokensAfter }) => [...tokensAfter]))
    : null;
  const review = reviewSolanaDappTransaction(transaction, { ...trial, earlier: needed }, tokens, address);
  return { bytes, blockhash: wire.message.recentBlockhash, review, ...outcomeOf(transaction, trial) };
}

/** Whether one that fails now can work after those before it. */
async function mayNeed(
  call: SolanaCall,
  { accountKeys }: SolanaDappTransaction,
  { simulation: { err, preBalances } }: SolanaDappTrial,
  { signed, together }: EarlierTransactions,
): Promise<boolean> {
  if ((err ?? null) === null || together.length > 0) {
    return together.length > 0;
  }
  const isMissing = (account: string) => preBalances[accountKeys.indexOf(account)] === 0n;
  const open = signed.findLast(({ opened }) => opened.some(isMissing));
  return (
    open !== undefined && askWallet(call, (wallet) => wallet.isBlockhashValid(open.blockhash), solanaErrorOf)
  );
}

function outcomeOf(
  { accountKeys }: SolanaDappTransaction,
  { simulation: { err, postBalances, postTokenBalances, preBalances } }: SolanaDappTrial,
): Pick<ReviewedTransaction, 'opened' | 'tokensAfter'> {
  const after = (err ?? null) === null ? postTokenBalances.map(tokenBalanceOf) : [];
  return {
    opened: accountKeys.filter((_, place) => preBalances[place] === 0n && (postBalances[place] ?? 0n) > 0n),
    tokensAfter: new Map(after.map((balance) => [accountKeys[balance.accountIndex ?? -1] ?? '', balance])),
  };
}
