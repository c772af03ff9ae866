/*
 * Reads a payment request from a web address's query. Links on the Zano domain keep all their
 * details; from other sites only an address survives, unless an asset id identifies the asset.
 */
import { zanoPayLinkDomain } from '#/config/deployment';
import { CoinType } from '../coins/coin_type';
import { valueOfAny } from './named_asset';
import { requestOf } from './parse_scheme_link';
import { PaymentRequest } from './payment_request';
import { readLinkParameters } from './read_link_parameters';
import { refuseProblems } from './refuse_problems';

const networkKeys = ['network', 'blockchain', 'chain', 'chainid'];

/** A pay page's address, which carries the request in its query. */
export function parseWebLink(text: string): PaymentRequest {
  if (!URL.canParse(text)) {
    return PaymentRequest.empty;
  }
  const { hostname, search } = new URL(text);
  // The added dots let the domain itself and its subdomains match, but not a longer name that
  // merely ends in the same letters.
  const isZano = `.${hostname}`.endsWith(`.${zanoPayLinkDomain}`);
  const coin = isZano ? CoinType.zano : null;
  const request = refuseProblems(coin, () => requestOf(coin, '', search.slice(1)));
  // A problem caught above also leaves the address empty, so it is dropped here.
  if (request.address === '') {
    return PaymentRequest.empty;
  }
  if (isZano || request.assetId !== null) {
    return request;
  }
  // Only that page knows what its amount counts, and on which network.
  const isElsewhere =
    request.assetTicker !== null || valueOfAny(networkKeys, readLinkParameters(search.slice(1))) !== null;
  return PaymentRequest.empty.copyWith(
    isElsewhere ? { problem: 'unknownNetwork' } : { address: request.address },
  );
}
