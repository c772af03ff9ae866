import { CoinType } from '../coins/coin_type';
import { namedAsset, valueOfAny } from './named_asset';
import { PaymentLinkError } from './payment_link_error';
import { PaymentRequest } from './payment_request';
import { readLinkParameters } from './read_link_parameters';
import { splitOnce } from './split_once';

const zanoAssetIdPattern = /^[0-9a-f]{64}$/i;
const cashAddressBody = /^[qpzr][02-9ac-hj-np-z]+$/;

/** What follows the scheme of a link in the manner of BIP-21. */
export function parseSchemeLink(coin: CoinType, rest: string): PaymentRequest {
  const link = rest.replace(/^\/\//, '');
  const [path, query] = splitOnce(link, '?');
  if (query === null && link.includes('=')) {
    return requestOf(coin, '', link);
  }
  const [payee, call] = splitOnce(path, '/');
  // "<contract>/transfer" pays a token. As an address or without the call it would be something else.
  return call?.trim()
    ? PaymentRequest.empty.copyWith({ coin, problem: 'unsupportedRequirement' })
    : requestOf(coin, payee, query ?? '');
}

/** `coin` is null for a link that doesn't tell. */
export function requestOf(coin: CoinType | null, path: string, query: string): PaymentRequest {
  const parameters = readLinkParameters(query);
  const refused = PaymentRequest.empty.copyWith({ coin });
  if (hasRequirement(coin, parameters)) {
    return refused;
  }
  // Without it, nobody could say whose money came in.
  const hasPaymentId = valueOfAny(['txpaymentid', 'paymentid'], parameters) !== null;
  if (hasPaymentId && (coin === CoinType.monero || coin === CoinType.zano)) {
    return refused.copyWith({ problem: 'unsupportedRequirement' });
  }
  const action = parameters.get('action')?.toLowerCase() || null;
  if (action !== null && action !== 'send') {
    return refused.copyWith({ action });
  }
  const named = [parameters.get('address'), parameters.get('to'), path.trim()];
  const [address = '', ...others] = new Set(named.flatMap((text) => (text ? normalAddress(coin, text) : [])));
  if (others.length > 0) {
    throw new PaymentLinkError('malformed'); // People would read one of them, and another one would be paid.
  }
  return refused.copyWith({
    address,
    amount: parameters.get('amount') || parameters.get('tx_amount') || null,
    ...requestedAsset(coin, parameters),
    action,
  });
}

/** BIP-21: a link with a requirement that the wallet doesn't know must not be paid. We know none. */
function hasRequirement(coin: CoinType | null, parameters: ReadonlyMap<string, string>): boolean {
  return (
    (coin === CoinType.bitcoin || coin === CoinType.bitcoinCash) &&
    [...parameters.keys()].some((key) => key.toLowerCase().startsWith('req-'))
  );
}

/** An id that we can't read still names an asset: without it the amount would be paid in another one. */
function requestedAsset(
  coin: CoinType | null,
  parameters: ReadonlyMap<string, string>,
): { assetId: string } | { assetTicker: string | null } {
  const named = namedAsset(coin, parameters);
  const isZanoAsset = named !== null && zanoAssetIdPattern.test(named);
  return isZanoAsset && (coin === CoinType.zano || coin === null)
    ? { assetId: named.toLowerCase() }
    : { assetTicker: named };
}

function normalAddress(coin: CoinType | null, address: string): string {
  const lowerCase = address === address.toUpperCase() ? address.toLowerCase() : address;
  if (coin === CoinType.bitcoin && /^(bc1|tb1)/.test(lowerCase)) {
    return lowerCase;
  }
  if (coin === CoinType.bitcoinCash && cashAddressBody.test(lowerCase)) {
    return `bitcoincash:${lowerCase}`;
  }
  return address;
}
