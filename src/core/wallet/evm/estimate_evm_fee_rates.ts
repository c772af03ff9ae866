import { AppLogger } from '../../utils/logger';
import { FeeRateEstimates } from '../fee_rate_estimates';
import type { EvmAccess } from './evm_access';
import { evmFeeTiersFor, parseFeeHistory } from './evm_fees';

const defaultRates = new FeeRateEstimates({ slow: 2, normal: 2, fast: 2 });

/** In gwei per gas, by what the latest blocks took. Never fails. */
export async function estimateEvmFeeRates(access: EvmAccess): Promise<FeeRateEstimates> {
  try {
    const rpc = await access.rpc();
    const history = await rpc.call('eth_feeHistory', ['0x5', 'latest', [10, 50, 90]]);
    const rates = evmFeeTiersFor(parseFeeHistory(history));
    if (!rates) {
      throw new RangeError('feeHistory carried no base fee');
    }
    AppLogger.d(`EvmWallet: fee tiers gwei slow=${rates.slow} normal=${rates.normal} fast=${rates.fast}`);
    return rates;
  } catch (error) {
    AppLogger.w(`EvmWallet: fee estimation failed, using default: ${error}`);
    return defaultRates;
  }
}
