import { CoinType } from '../coins/coin_type';
import { PaymentRequest } from './payment_request';
import { readLinkParameters } from './read_link_parameters';
import { splitOnce } from './split_once';

const zanoAssetIdPattern = /^[0-9a-f]{64}$/i;
const cashAddressBody = /^[qpzr][02-9ac-hj-np-z]+$/;

/** What follows the scheme of a link in the manner of BIP-21. `coin` is null for a scheme that we don't know. */
export function parseSchemeLink(coin: CoinType | null, rest: string): PaymentRequest {
  const link = rest.replace(/^\/\//, '');
  const [path, query] = splitOnce(link, '?');
  if (query === null && link.includes('=')) {
    return requestOf(coin, '', link);
  }
  return requestOf(coin, path, query ?? '');
}

export function requestOf(coin: CoinType | null, path: string, query: string): PaymentRequest {
  const parameters = readLinkParameters(query);
  const refused = PaymentRequest.empty.copyWith({ coin });
  if (hasRequirement(coin, parameters)) {
    return refused;
  }
  const action = parameters.get('action')?.toLowerCase() || null;
  if (action !== null && action !== 'send') {
    return refused.copyWith({ action });
  }
  const address = parameters.get('address') || parameters.get('to') || path.trim();
  return refused.copyWith({
    address: normalAddress(coin, address),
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

function requestedAsset(
  coin: CoinType | null,
  parameters: ReadonlyMap<string, string>,
): { assetId: string } | { assetTicker: string | null } {
  const asset = parameters.get('asset');
  const id = parameters.get('asset_id');
  const named = id || asset || '';
  if ((coin === CoinType.zano || coin === null) && zanoAssetIdPattern.test(named)) {
    return { assetId: named.toLowerCase() };
  }
  // An id that we can't read still names an asset: without it the amount would be paid in another one.
  return { assetTicker: asset || id || null };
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
