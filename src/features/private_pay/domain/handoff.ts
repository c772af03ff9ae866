import { CoinType } from '#/core/coins/coin_type';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import { PaymentRequest } from '#/core/payment_links/payment_request';
import { PrivatePayTarget } from './private_pay_resolution';
import { resolvePrivatePayTarget } from './resolve_private_pay_target';

type RequestDetails = Omit<ConstructorParameters<typeof PaymentRequest>[0], 'action' | 'problem'> &
  Partial<Pick<PaymentRequest, 'problem'>>;

/** What was scanned, or handed over by another screen. */
export function paymentRequestOfScan(details: RequestDetails): PaymentRequest {
  const { address, amount, assetId, assetTicker, atomicAmount, chainId, coin, memo } = details;
  const { problem = null, references } = details;
  return PaymentRequest.empty.copyWith({
    address,
    amount,
    assetId,
    assetTicker,
    atomicAmount,
    chainId,
    coin,
    memo,
    problem,
    references,
  });
}

/** Whether Private Pay pays it, or can at least say why nobody here does. */
export function isPrivatePayRequest(request: PaymentRequest): boolean {
  if (request.coin === CoinType.zano || request.problem !== null) {
    return false;
  }
  const resolution = resolvePrivatePayTarget(request);
  return resolution instanceof PrivatePayTarget || resolution.isForeign;
}

/** Where a text that is being typed can be paid. Null: an ordinary payment on Zano, or nothing yet. */
export function privatePayNetworkOf(text: string): CoinType | null {
  const typed = text.trim();
  if (typed === '' || typed.startsWith('@')) {
    return null;
  }
  const resolution = resolvePrivatePayTarget(parsePaymentRequest(typed));
  return resolution instanceof PrivatePayTarget ? resolution.network : null;
}

/** An ordinary payment reaches it. */
export function isZanoRequest(request: PaymentRequest): boolean {
  const resolution = resolvePrivatePayTarget(request);
  return !(resolution instanceof PrivatePayTarget) && resolution.reason === 'zanoAddress';
}
