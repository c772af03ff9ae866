import type { Asset } from '../../assets/asset';
import { TransactionException } from '../../error/transaction_errors';

/**
 * Throws when the token has other decimals on its chain: then what the user typed is another amount there. Tokens that the
 * user added come from backups too, and those may be a stranger's. Null: the contract doesn't say.
 */
export function requireDecimals({ decimals, ticker }: Asset, onChain: number | bigint | null): void {
  if (onChain !== null && BigInt(onChain) !== BigInt(decimals)) {
    throw new TransactionException(`${ticker} has ${onChain} decimals on chain, not ${decimals}`);
  }
}
