import { zanoPayLinkDomain } from '#/config/deployment';
import { CoinType } from '../coins/coin_type';
import { requestOf } from './parse_scheme_link';
import { PaymentRequest } from './payment_request';

/** A pay page's address, which carries the request in its query. */
export function parseWebLink(text: string): PaymentRequest {
  if (!URL.canParse(text)) {
    return PaymentRequest.empty;
  }
  const { hostname, search } = new URL(text);
  const isZano = `.${hostname}`.endsWith(`.${zanoPayLinkDomain}`);
  const request = requestOf(isZano ? CoinType.zano : null, '', search.slice(1));
  return request.address === '' ? PaymentRequest.empty : request;
}
