import type { Asset } from '#/core/assets/asset';
import { isUsdStablecoin } from '#/core/assets/is_usd_stablecoin';
import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import type { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import { type NetworkFeeModel, networkFeeModel } from '#/core/money/network_fee_model';
import type { TransferRequest } from '#/core/payments/transfer_request';
import type { UsdPrices } from '#/core/prices/price_service';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { SendMessages } from '#/l10n/send_messages';
import type { FeeSpeed } from './send_fields';

export function sendFeeSpeedLabel(speed: FeeSpeed): string {
  return SendMessages.feeSpeeds[speed];
}

/** The chain lets some transfers go for nothing each day. */
export function isFreeTransfer(model: NetworkFeeModel, fee: bigint): boolean {
  return model === 'resourcePriced' && fee === 0n;
}

export function sendFeeText(fee: bigint, native: Asset, model: NetworkFeeModel): string {
  if (model === 'computedAtBroadcast') {
    return SendMessages.feeAtBroadcast;
  }
  return isFreeTransfer(model, fee) ? SendMessages.feeFree : amountText(fee, native);
}

/** The network takes more than the recipient gets. False where nobody knows what the one or the other is worth. */
export function isFeeAboveWorth(
  coin: CoinType,
  { amount, asset, fee }: Pick<TransferRequest, 'amount' | 'asset' | 'fee'>,
  usdPrices: UsdPrices,
): boolean {
  const native = nativeAsset(coin);
  if (asset.id === native.id) {
    return fee > amount;
  }
  const prices = isUsdStablecoin(asset) ? new Map([[asset.id, 1], ...usdPrices]) : usdPrices;
  const worth = usdValueOf({ asset, total: amount }, prices);
  const cost = usdValueOf({ asset: native, total: fee }, usdPrices);
  return worth !== null && cost !== null && cost > worth;
}

/** Null where the fee has no value yet, or nobody knows it. */
export function sendFeeApprox(coin: CoinType, fee: bigint, usdPrices: UsdPrices): string | null {
  const model = networkFeeModel(coin);
  if (model === 'computedAtBroadcast' || isFreeTransfer(model, fee)) {
    return null;
  }
  const value = usdValueOf({ asset: nativeAsset(coin), total: fee }, usdPrices);
  return value === null ? null : sendApproxUsd(value);
}
