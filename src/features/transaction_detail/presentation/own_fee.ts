import { chainCapabilities } from '#/config/chain_capabilities';
import { assetForId } from '#/core/assets/asset_for_id';
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import type { AssetAmount } from '#/features/history/presentation/shown_amount';

/** The network fee that a transfer tells beside its amount. Where only the fee moved, that is the amount. */
export function ownFee(transfer: WalletTransfer, counterpart: WalletTransfer | null): AssetAmount | null {
  const asset = assetForId(transfer.assetId);
  const coin = asset.chainCoin ?? (counterpart && assetForId(counterpart.assetId).chainCoin);
  const amount = transfer.isFeeOnly || transfer.isUnsent ? null : paidFee(transfer, counterpart, coin);
  return amount === null ? null : { amount, asset: coin ? nativeAsset(coin) : asset };
}

function paidFee(
  transfer: WalletTransfer,
  counterpart: WalletTransfer | null,
  coin: CoinType | null,
): bigint | null {
  if (coin && chainCapabilities[coin.name].separateNetworkFee) {
    return transfer.feeAtomic ?? counterpart?.feeAtomic ?? null;
  }
  // Elsewhere the fee of what came in is the sender's.
  return transfer.incoming ? null : transfer.feeAtomic;
}
