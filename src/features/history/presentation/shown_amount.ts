import type { Asset } from '#/core/assets/asset';
import { assetForId } from '#/core/assets/asset_for_id';
import { nativeAsset } from '#/core/assets/native_asset';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';

export interface AssetAmount {
  readonly amount: bigint;
  readonly asset: Asset;
}

/** What stands for the whole transfer: what it moved, or its fee where it moved nothing. */
export function shownAmount(transfer: WalletTransfer): AssetAmount {
  const asset = assetForId(transfer.assetId);
  return transfer.isFeeOnly && transfer.feeAtomic !== null
    ? { amount: transfer.feeAtomic, asset: feeAssetOf(asset) }
    : { amount: transfer.amount, asset };
}

/** Fees are paid in the chain's own coin, whatever moves. */
export function feeAssetOf(asset: Asset): Asset {
  return asset.chainCoin ? nativeAsset(asset.chainCoin) : asset;
}
