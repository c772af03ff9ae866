import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import type { EthTxIntent } from './decode_eth_calldata';

interface EthHistoryRow {
  readonly amount: bigint;
  readonly asset: Asset;
}

/** What the activity shows until the history has the transaction. Null for one that moves nothing the wallet knows. */
export function historyRowFor(intent: EthTxIntent): EthHistoryRow | null {
  switch (intent.kind) {
    case 'nativeTransfer':
    case 'contractCall':
      return intent.value > 0n ? { amount: intent.value, asset: nativeAsset(CoinType.ethereum) } : null;
    case 'tokenTransfer':
      return intent.token ? { amount: intent.amount, asset: intent.token } : null;
    case 'tokenApprove':
      return null;
  }
}
