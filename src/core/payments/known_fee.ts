import type { CoinType } from '../coins/coin_type';
import { ZanoProtocol } from '../money/coin_protocol';
import { networkFeeModel } from '../money/network_fee_model';

/** The fee as far as it's known before the wallet is asked, in atomic units of the chain's own coin. */
export function knownFee(coin: CoinType): bigint {
  return networkFeeModel(coin) === 'fixedNative' ? ZanoProtocol.feeAtomic : 0n;
}
