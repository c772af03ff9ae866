import { FiatFormatter } from '#/core/money/fiat_formatter';
import { trimmedDecimal } from '#/core/money/trimmed_decimal';
import { ReceiveMessages } from '#/l10n/receive_messages';
import {
  buildPaymentUri,
  buildShareablePaymentLink,
  hasPaymentRequestUri,
} from '../domain/payment_request_uri';
import { isPositiveAmount, positiveNumberOf } from '../domain/positive_amount';
import type { ReceiveState } from './receive_state';

/** What the user has typed to ask for a payment. */
export interface RequestInput {
  readonly amount: string;
  readonly memo: string;
  /** The amount is in dollars, as long as the asset has a price. */
  readonly isInDollars: boolean;
}

export const emptyRequest: RequestInput = { amount: '', memo: '', isInDollars: false };

export interface ReceiveRequest {
  readonly qrData: string;
  /** Null while nothing more than the address is to be told. */
  readonly paymentLink: string | null;
  /** The typed amount in the other unit: "≈ $3.00" */
  readonly amountEquivalent: string | null;
  readonly scanCaption: string | null;
}

/** What the screen shows for the address and the input. */
export function describeRequest(state: ReceiveState, address: string, input: RequestInput): ReceiveRequest {
  const { asset, usdPrice } = state;
  const amount = assetAmount(state, input);
  const memo = state.takesMemo ? input.memo.trim() : '';
  const payment = { address, amount, asset, memo };
  const isRequesting = hasPaymentRequestUri(asset) && (isPositiveAmount(amount) || memo !== '');
  const typed = positiveNumberOf(input.amount);
  return {
    qrData: isRequesting ? buildPaymentUri(payment) : address,
    paymentLink: isRequesting ? buildShareablePaymentLink(payment) : null,
    amountEquivalent:
      usdPrice && typed > 0
        ? `≈ ${input.isInDollars ? `${amount} ${asset.ticker}` : FiatFormatter.usd(typed * usdPrice)}`
        : null,
    scanCaption: isPositiveAmount(amount)
      ? ReceiveMessages.receiveRequestScanCaption(amount, asset.ticker)
      : null,
  };
}

/** The same amount in the other unit, as near as that can say it. */
export function withUnit(state: ReceiveState, input: RequestInput, isInDollars: boolean): RequestInput {
  const { asset, usdPrice } = state;
  const typed = positiveNumberOf(input.amount);
  if (isInDollars === input.isInDollars || !usdPrice || typed === 0) {
    return { ...input, isInDollars };
  }
  const amount = isInDollars ? (typed * usdPrice).toFixed(2) : inAsset(typed / usdPrice, asset.decimals);
  return { ...input, isInDollars, amount };
}

function assetAmount({ asset, usdPrice }: ReceiveState, { amount, isInDollars }: RequestInput): string {
  if (isInDollars && usdPrice) {
    const dollars = positiveNumberOf(amount);
    return dollars > 0 ? inAsset(dollars / usdPrice, asset.decimals) : '';
  }
  // No link could carry digits that the asset doesn't have, and not every wallet reads ".5" or "5.".
  const [whole = '', typedFraction = ''] = amount.trim().split('.');
  const fraction = typedFraction.slice(0, asset.decimals);
  return fraction ? `${whole || '0'}.${fraction}` : whole;
}

function inAsset(value: number, decimals: number): string {
  return Number.isFinite(value) ? trimmedDecimal(decimals, value) : '';
}
