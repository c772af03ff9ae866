/*
 * Reads what follows "zcash:" into a PaymentRequest for a single payee. Parameters are collected
 * first, since the address may stand in the path or in the query, and the memo can be judged only
 * once the address is known. Whatever can't be honoured is thrown as a PaymentLinkError.
 */
import { CoinType } from '../coins/coin_type';
import { atomicToDecimal } from '../money/atomic_to_decimal';
import { ZcashProtocol } from '../money/coin_protocol';
import { decimalToAtomic } from '../money/decimal_to_atomic';
import { isTransparentZcashAddress } from './is_transparent_zcash_address';
import { PaymentLinkError } from './payment_link_error';
import { PaymentRequest } from './payment_request';
import { readStrictParameters } from './read_strict_parameters';
import { refuseOtherAssets } from './refuse_other_assets';
import { splitOnce } from './split_once';
import { decodeZip321Memo } from './zip321_memo';

/**
 * Matches "address.1" up to "amount.9999", the keys of further payments.
 */
const indexedKey = /^[^.]+\.[1-9][0-9]{0,3}$/;
const upperCaseAddress = /^(U1|UTEST1|ZS1|ZTESTSAPLING1|TEX1|TEXTEST1)/;

/** ZIP-321, for one recipient. */
export function parseZcashLink(rest: string): PaymentRequest {
  const [path, query] = splitOnce(rest.replace(/^\/\//, ''), '?');
  const parameters = readParameters(query ?? '');
  const address = readAddress(path.trim(), parameters.get('address')?.trim() ?? '');
  const request = PaymentRequest.empty.copyWith({ coin: CoinType.zcash });
  if (address === '') {
    return request;
  }
  refuseOtherAssets(CoinType.zcash, parameters);
  return request.copyWith({
    address,
    amount: readAmount(parameters.get('amount')?.trim() ?? ''),
    memo: readMemo(parameters.get('memo'), address),
  });
}

function readParameters(query: string): ReadonlyMap<string, string> {
  const parameters = new Map<string, string>();
  for (const [key, value] of readStrictParameters(query, decodeURIComponent)) {
    // One such key is enough to refuse the link, even if it names the only payee.
    if (indexedKey.test(key)) {
      throw new PaymentLinkError('multipleRecipients');
    }
    if (key.startsWith('req-')) {
      throw new PaymentLinkError('unsupportedRequirement');
    }
    if (parameters.has(key)) {
      throw new PaymentLinkError('malformed');
    }
    parameters.set(key, value);
  }
  return parameters;
}

function readAddress(path: string, parameter: string): string {
  // Two addresses are refused even when they are equal.
  if (path !== '' && parameter !== '') {
    throw new PaymentLinkError('malformed');
  }
  const address = path || parameter;
  // Dense codes carry capitals alone. Only the listed prefixes are lowered, because case matters
  // in a Base58 address; mixed case is left as it is.
  const isUpperCase = address === address.toUpperCase() && upperCaseAddress.test(address);
  return isUpperCase ? address.toLowerCase() : address;
}

function readAmount(text: string): string | null {
  if (text === '') {
    return null;
  }
  // The added zero lets ".5" through as "0.5", which is 50000000 at 8 places. A lone "." or a
  // ninth decimal fails the pattern.
  const atomic = /^\d*(?:\.\d{1,8})?$/.test(text) ? decimalToAtomic(`0${text}`, 8) : null;
  if (atomic === null || atomic > ZcashProtocol.maxSupplyAtomic) {
    throw new PaymentLinkError('invalidAmount');
  }
  // Zero counts as no amount named.
  return atomic === 0n ? null : atomicToDecimal(atomic, 8);
}

function readMemo(text: string | undefined, address: string): string | null {
  if (text === undefined) {
    return null;
  }
  // Checked before decoding, so even an empty or unreadable memo gives "memoNotAllowed" for a
  // transparent address.
  if (isTransparentZcashAddress(address)) {
    throw new PaymentLinkError('memoNotAllowed');
  }
  const memo = decodeZip321Memo(text);
  if (memo === null) {
    throw new PaymentLinkError('invalidMemo');
  }
  return memo || null;
}
