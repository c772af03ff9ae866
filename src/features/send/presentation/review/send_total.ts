import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { amountText } from '#/core/money/amount_text';
import { networkFeeModel } from '#/core/money/network_fee_model';
import type { TransferRequest } from '#/core/payments/transfer_request';
import { isFreeTransfer, sendFeeText } from '../send_fee_texts';

interface SendTotal {
  readonly text: string;
  /** What a token's transfer takes of the chain's own coin. Null when that is nothing, or part of the sum. */
  readonly plus: string | null;
}

/** All that a payment takes out of the wallet. `accountSetup` goes into an account that is opened for the recipient. */
export function sendTotal(
  coin: CoinType,
  { amount, asset, fee }: Pick<TransferRequest, 'amount' | 'asset' | 'fee'>,
  accountSetup: bigint | null,
): SendTotal {
  const native = nativeAsset(coin);
  if (asset.id === native.id) {
    const parts = accountSetup === null ? [amount, fee] : [amount, fee, accountSetup];
    return { text: `${AmountFormatter.formatTotal(parts, native)} ${native.ticker}`, plus: null };
  }
  const text = amountText(amount, asset);
  const model = networkFeeModel(coin);
  if (accountSetup !== null) {
    return { text, plus: amountText(fee + accountSetup, native, { displayDecimals: native.decimals }) };
  }
  return { text, plus: isFreeTransfer(model, fee) ? null : sendFeeText(fee, native, model) };
}
