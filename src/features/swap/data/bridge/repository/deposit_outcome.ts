import { CoinType } from '#/core/coins/coin_type';
import { jsonMember } from '#/core/utils/json_member';
import { AppLogger } from '#/core/utils/logger';
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { TronWallet } from '#/core/wallet/tron/tron_wallet';
import type { BridgeDepositRoute } from '../../../domain/bridge/bridge_deposit_route';

/**
 * Whether a deposit is known to have failed on its chain, by the node of the open wallet. The bridge never hears of such a
 * deposit, and would have everybody wait for good.
 */
export async function hasFailedOnChain(
  wallet: WalletBase | null,
  { chain }: BridgeDepositRoute,
  txId: string,
): Promise<boolean> {
  const coin = chain === 'TRON' ? CoinType.tron : CoinType.ethereum;
  if (wallet?.coin !== coin || txId === '') {
    return false;
  }
  try {
    if (coin === CoinType.tron) {
      return !(await (wallet as TronWallet).waitForReceipt(txId, 0)).isSuccess;
    }
    const receipt = await (wallet as EvmWallet).rpcCall('eth_getTransactionReceipt', [txId]);
    return /^0x0+$/.test(`${jsonMember(receipt, 'status')}`);
  } catch (error) {
    AppLogger.d(`Bridge: nobody knows yet how the deposit ${txId} went: ${error}`);
    return false;
  }
}
