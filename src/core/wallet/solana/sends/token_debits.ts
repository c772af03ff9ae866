import { SendBlockedException } from '../../../error/send_blocked';
import { InsufficientFundsException } from '../../../error/transaction_errors';
import type { SolanaTokenAccount } from '../state/solana_token_account';
import { type TokenSendSource, tokenSendSources } from '../tokens/token_send_sources';
import type { SolanaSendOrder } from './staged_solana_send';

interface TokenDebits {
  readonly amount: bigint;
  readonly sources: readonly TokenSendSource[];
}

/** The accounts that a token's payment takes from. `inFlight` is what earlier payments still take. */
export function tokenDebits(
  held: readonly SolanaTokenAccount[],
  { asset, sweep, ...order }: SolanaSendOrder,
  { inFlight, preferred }: { readonly inFlight: bigint; readonly preferred: string },
): TokenDebits {
  const total = sumOf(held) - inFlight;
  const spendable = sumOf(held.filter(({ frozen }) => !frozen)) - inFlight;
  const amount = sweep ? spendable : order.amount;
  const sources = amount > 0n && amount <= spendable ? tokenSendSources(held, amount, preferred) : [];
  if (sources.length > 0) {
    return { amount, sources };
  }
  throw amount > 0n && amount <= total
    ? new SendBlockedException(`The issuer froze this wallet's ${asset.ticker}`, 'frozen')
    : new InsufficientFundsException(`Not enough ${asset.ticker} for this amount`);
}

function sumOf(accounts: readonly SolanaTokenAccount[]): bigint {
  return accounts.reduce((sum, { amount }) => sum + amount, 0n);
}
