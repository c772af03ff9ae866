/*
 * Decides how much of a token a payment takes and from which of the wallet's accounts. A first
 * choice that favours the preferred account is used if one transaction can hold it; otherwise the
 * choice is made again without that preference, to need fewer accounts. If even that is too much,
 * a sweep settles for less and a fixed amount is refused.
 */
import { ScatteredTokensException } from '../../../error/scattered_tokens';
import { SendBlockedException } from '../../../error/send_blocked';
import { InsufficientFundsException } from '../../../error/transaction_errors';
import type { SolanaTokenAccount } from '../state/solana_token_account';
import { type TokenSendSource, tokenSendSources } from '../tokens/token_send_sources';
import type { SolanaSendOrder } from './staged_solana_send';

interface TokenDebits {
  readonly amount: bigint;
  readonly sources: readonly TokenSendSource[];
}

interface TokenDebitTerms {
  /** What earlier payments still take. */
  readonly inFlight: bigint;
  /**
   * Address of the account to favour in the first choice.
   */
  readonly preferred: string;
  /** Whether one transaction can name them all. */
  readonly fits: (sources: readonly TokenSendSource[]) => boolean;
}

/** The accounts that a token's payment takes from. When not all of them fit, "all" is what the fullest hold. */
export function tokenDebits(
  held: readonly SolanaTokenAccount[],
  { asset, sweep, ...order }: SolanaSendOrder,
  { fits, inFlight, preferred }: TokenDebitTerms,
): TokenDebits {
  // Frozen accounts count here but not in `free`, and the gap between the two tells a freeze from
  // a lack of tokens.
  const total = sumOf(held) - inFlight;
  const free = sumOf(held.filter(({ frozen }) => !frozen));
  const spendable = free - inFlight;
  const amount = sweep ? spendable : order.amount;
  const sources = amount > 0n && amount <= spendable ? tokenSendSources(held, amount, preferred) : [];
  // With 30 units free and 70 frozen, 50 are refused as frozen and 120 as not enough. An amount of
  // 0 counts as not enough.
  if (sources.length === 0) {
    throw amount > 0n && amount <= total
      ? new SendBlockedException(`The issuer froze this wallet's ${asset.ticker}`, 'frozen')
      : new InsufficientFundsException(`Not enough ${asset.ticker} for this amount`);
  }
  if (fits(sources)) {
    return { amount, sources };
  }
  // The most that one payment can carry, reckoned over all that isn't frozen.
  const most = sumOf(mostThatFit(tokenSendSources(held, free), fits));
  // The preferred account may have taken up a place while holding little, so the amount can still
  // fit without it.
  if (amount <= most) {
    return { amount, sources: tokenSendSources(held, amount) };
  }
  if (!sweep) {
    throw new ScatteredTokensException(`One payment can't take so much ${asset.ticker}`, asset, most);
  }
  // The rest stays behind and needs another payment.
  return { amount: most, sources: tokenSendSources(held, most) };
}

function mostThatFit(
  sources: readonly TokenSendSource[],
  fits: TokenDebitTerms['fits'],
): readonly TokenSendSource[] {
  // The first source is taken without a test. Others join one at a time until the message would be
  // too long.
  let count = 1;
  while (count < sources.length && fits(sources.slice(0, count + 1))) {
    count += 1;
  }
  return sources.slice(0, count);
}

function sumOf(accounts: readonly { readonly amount: bigint }[]): bigint {
  return accounts.reduce((sum, { amount }) => sum + amount, 0n);
}
