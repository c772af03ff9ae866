import type { CoinType } from '../coins/coin_type';
import { PaymentLinkError } from './payment_link_error';
import { PaymentRequest } from './payment_request';

/** What `read` gives, or a request with nothing but the problem that it met. */
export function refuseProblems(coin: CoinType | null, read: () => PaymentRequest): PaymentRequest {
  try {
    return read();
  } catch (error) {
    if (error instanceof PaymentLinkError) {
      return PaymentRequest.empty.copyWith({ coin, problem: error.problem });
    }
    throw error;
  }
}
