/*
 * Turns what follows "solana:" into a PaymentRequest. The query is split into references and
 * single-valued parameters first, then the asset is settled, because it decides how many decimal
 * places the amount may have. Every refusal is thrown as a PaymentLinkError, for the caller to
 * turn into a request with a problem.
 */
import { isValidSolanaAddress } from '../address/codecs/is_valid_solana_address';
import { CoinType } from '../coins/coin_type';
import { atomicToDecimal } from '../money/atomic_to_decimal';
import { decimalToAtomic } from '../money/decimal_to_atomic';
import { PaymentLinkError } from './payment_link_error';
import { PaymentRequest } from './payment_request';
import { decodeFormText } from './read_link_parameters';
import { readStrictParameters } from './read_strict_parameters';
import { refuseOtherAssets } from './refuse_other_assets';
import { splitOnce } from './split_once';

const maxReferences = 8;
const maxMemoBytes = 256;
const solAmount = /^\d+(\.\d{1,9})?$/;
const tokenAmount = /^\d+(\.\d{1,18})?$/;
/** By a memo with these words people sign in at a site, where their wallet signs no messages. */
const signIn = /\swants you to sign in with your\s/i;

/** Solana Pay: a transfer of SOL or of a token. */
export function parseSolanaLink(rest: string): PaymentRequest {
  const [path, query] = splitOnce(rest, '?');
  const address = path.trim();
  // The address of a server that would make the transaction.
  if (/[:%]/.test(address)) {
    throw new PaymentLinkError('unsupportedRequirement');
  }
  const { references, parameters } = readParameters(query ?? '');
  const request = PaymentRequest.empty.copyWith({ coin: CoinType.solana });
  // The query has been read by now, so a repeated key is refused even in a link without an
  // address.
  if (address === '') {
    return request;
  }
  const token = parameters.get('spl-token');
  if (token !== undefined) {
    requireAddress(token);
  } else {
    // Without "spl-token" the amount counts SOL, so a link that names another asset is refused.
    refuseOtherAssets(CoinType.solana, parameters);
  }
  const amount = readAmount(parameters.get('amount'), token === undefined ? solAmount : tokenAmount);
  const memo = readMemo(parameters.get('memo'));
  const hasDetails = amount !== null || memo !== null || references.length > 0;
  // A bare address leaves the asset open. An amount, memo or reference makes it a request for SOL:
  // "?amount=1" gives "solana:native", while "?amount=0" alone gives null, since zero is read as
  // no amount.
  const assetId = token === undefined ? (hasDetails ? 'solana:native' : null) : `solana:${token}`;
  return request.copyWith({ address, amount, assetId, memo, references });
}

function readParameters(query: string): {
  references: readonly string[];
  parameters: ReadonlyMap<string, string>;
} {
  const references: string[] = [];
  const parameters = new Map<string, string>();
  for (const [key, value] of readStrictParameters(query, decodeFormText)) {
    // Only "reference" may repeat, and its order is kept. Keys arrive in lower case, so "Amount"
    // and "amount" count as a repeat.
    if (key === 'reference') {
      requireAddress(value);
      references.push(value);
    } else if (parameters.has(key)) {
      throw new PaymentLinkError('malformed');
    } else {
      parameters.set(key, value);
    }
  }
  if (references.length > maxReferences) {
    throw new PaymentLinkError('unsupportedRequirement');
  }
  return { references, parameters };
}

function requireAddress(text: string): void {
  if (text !== text.trim() || !isValidSolanaAddress(text)) {
    throw new PaymentLinkError('malformed');
  }
}

function readAmount(text: string | undefined, form: RegExp): string | null {
  if (text === undefined) {
    return null;
  }
  // `form` limits the places, and 18 is merely a scale that fits both forms: "0.0000000001" has
  // ten places, so it is refused for SOL but read for a token.
  const atomic = form.test(text) ? decimalToAtomic(text, 18) : null;
  if (atomic === null) {
    throw new PaymentLinkError('invalidAmount');
  }
  return atomic === 0n ? null : atomicToDecimal(atomic, 18);
}

function readMemo(text = ''): string | null {
  // The limit counts UTF-8 bytes, not characters: 128 "é" fit, 129 make 258 bytes and are refused.
  if (new TextEncoder().encode(text).length > maxMemoBytes || signIn.test(text)) {
    throw new PaymentLinkError('invalidMemo');
  }
  return text || null;
}
