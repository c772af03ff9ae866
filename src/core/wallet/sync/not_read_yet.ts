import type { CoinType } from '../../coins/coin_type';
import { WalletException } from '../../error/exceptions';

/** For who asks what a wallet holds before any look at the chain has succeeded: nobody knows, which isn't "nothing". */
export function notReadYet({ displayName }: CoinType): WalletException {
  return new WalletException(`No node has told yet what this ${displayName} wallet holds`);
}
