/*
 * Turns a transaction that a page hands over as JSON into what the wallet shows, prices and signs,
 * or throws a refusal. The bytes in `raw_data_hex` are the authority: they are parsed first, and
 * txID and `raw_data` must then agree with them. Structural checks on the single contract come
 * before the owner and the expiration, and only a body that passed them all reaches
 * `tronIntentOf`. The page's bytes are returned unchanged, while a copy without its times is
 * hashed into `order`.
 */
import { equalBytes } from '@noble/curves/utils.js';
import { hexToBytes } from '@noble/hashes/utils.js';
import type { Asset } from '#/core/assets/asset';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { type TronRawTransaction, tronTransactionId } from '#/core/wallet/tron/tron_transaction';
import { type TronContractBody, tronContractNumber, tronTypeNameIn } from './tron_contract_body';
import { TronDappTxRefusal, type TronDappTxRefusalKind } from './tron_dapp_tx_refusal';
import { tronAddressIn, tronIntentOf } from './tron_intent_of';
import { isHexBytes, withoutHexPrefix } from './tron_json_values';
import { readTronRawMessage, type TronRawMessage, writeTronRawMessage } from './tron_raw_message';
import { tronRawMessageOfJson } from './tron_raw_message_of_json';
import type { TronTxIntent } from './tron_tx_intent';

export interface TronDappTransaction {
  /** As the wallet prices it. Its bytes are the page's own, and what is signed. */
  readonly raw: TronRawTransaction;
  readonly intent: TronTxIntent;
  /** Equal for two that differ in nothing but their time: a page that has lost the answer builds anew. */
  readonly order: string;
}

interface DecodeOptions {
  /** In milliseconds since the epoch. */
  readonly now: number;
  /**
   * Those that `tronIntentOf` may recognise in a contract call.
   */
  readonly tokens: readonly Asset[];
  /**
   * Written as `tronAddressIn` writes addresses, since the two are compared as text.
   */
  readonly wallet: string;
}

/**
 * Hexadecimal digits without the prefix, two to a byte: 65,536 bytes.
 */
const mostDigits = 131_072;
/**
 * With exactly 5000 ms left a transaction still passes, and with 4999 it is refused.
 */
const leastTimeMs = 5000n;
/**
 * Tells a known type with a parameter that doesn't fit from a type that isn't supported at all.
 */
const signedTypes = ['TransferContract', 'TransferAssetContract', 'TriggerSmartContract'] as const;
/** What pages build anew each time. */
const timeless = {
  refBlockBytes: new Uint8Array(),
  refBlockNum: 0n,
  refBlockHash: new Uint8Array(),
  expiration: 0n,
  timestamp: 0n,
  feeLimit: 0n,
};
const contradiction = "The contract's type contradicts its parameter";

/**
 * A transaction that a page has built, when all of it can be shown. Throws a `TronDappTxRefusal` for any that isn't the
 * wallet's own, that says one thing in its bytes and another beside them, or that would be too late.
 */
export function decodeTronDappTransaction(
  value: unknown,
  { now, tokens, wallet }: DecodeOptions,
): TronDappTransaction {
  const json = isJsonObject(value) ? value : refuse('malformed', 'Not a TRON transaction');
  const { signature = [] } = json;
  // A missing signature and an empty list both count as unsigned. Null or a text is refused like a
  // filled list.
  if (!Array.isArray(signature) || signature.length > 0) {
    refuse('unsupported', 'The transaction is already signed; multi-signature is not supported');
  }
  const bytes = rawBytesIn(json);
  const message = messageIn(bytes);
  if (typeof json.txID !== 'string') {
    refuse('malformed', 'The transaction has no txID');
  }
  // A prefix and capital letters don't make another hash, so both are evened out before comparing.
  if (withoutHexPrefix(json.txID).toLowerCase() !== tronTransactionId(bytes)) {
    refuse('inconsistent', 'txID is not the hash of raw_data_hex');
  }
  const body = soleContractIn(message);
  // `tronAddressIn` drops the first byte without looking at it, so `isAddress` has to check that
  // byte and the length first.
  if (!isAddress(body.owner) || tronAddressIn(body.owner) !== wallet) {
    refuse('notOwner', "The transaction is for another account than the wallet's");
  }
  // `BigInt` throws for a fraction, hence the truncation of `now`.
  if (message.expiration - BigInt(Math.trunc(now)) < leastTimeMs) {
    refuse('expired', 'The transaction has expired');
  }
  if (!isJsonObject(json.raw_data)) {
    refuse('malformed', 'The transaction has no raw_data');
  }
  // Only a literal `true` counts as visible. What the page describes must encode to the very bytes
  // that get signed.
  if (!describes(json.raw_data, json.visible === true, bytes)) {
    refuse('inconsistent', 'raw_data does not describe raw_data_hex');
  }
  const intent = tronIntentOf(body, tokens);
  // The fee limit is blanked along with the times, so it doesn't make another order either.
  // Amount, recipient and call data stay in the hash.
  const order = tronTransactionId(writeTronRawMessage({ ...message, ...timeless }));
  return { raw: rawTransactionOf(bytes, message, body), intent, order };
}

function rawBytesIn({ raw_data_hex: text }: JsonObject): Uint8Array {
  if (typeof text !== 'string') {
    return refuse('malformed', 'The transaction has no raw_data_hex');
  }
  const digits = withoutHexPrefix(text);
  // Checked before decoding, so that an oversized text costs no more than its length.
  if (digits.length > mostDigits) {
    refuse('malformed', 'The transaction is too large');
  }
  // `isHexBytes` accepts an empty text, so "0x" alone has to be caught here.
  return digits !== '' && isHexBytes(digits)
    ? hexToBytes(digits)
    : refuse('malformed', 'raw_data_hex is not hex');
}

/** Nothing may be in the bytes that isn't in the message: it would be signed without being shown. */
function messageIn(bytes: Uint8Array): TronRawMessage {
  const message =
    orNull(() => readTronRawMessage(bytes)) ?? refuse('malformed', 'raw_data_hex is not a TRON transaction');
  // Bytes are compared, not meanings: an encoding other than the one that the writer makes is
  // refused, even if it would read the same.
  return equalBytes(writeTronRawMessage(message), bytes)
    ? message
    : refuse('unsupported', 'The transaction carries fields the wallet cannot show');
}

function soleContractIn({ auths, contracts, data, scripts }: TronRawMessage): TronContractBody {
  const [contract] = contracts;
  // Only one contract is shown, so a second must not pass unnoticed. An empty list is refused too.
  if (!contract || contracts.length !== 1) {
    return refuse('unsupported', `The transaction carries ${contracts.length} contracts`);
  }
  const { body, name, permissionId, provider, type, typeUrl } = contract;
  // A body still in bytes wasn't read as one of the three signed types. If the number beside it
  // claims one of them, the two contradict each other.
  if (body instanceof Uint8Array) {
    return signedTypes.some((signed) => tronContractNumber(signed) === type)
      ? refuse('malformed', contradiction)
      : refuse('unsupported', `${tronTypeNameIn(typeUrl)} transactions are not supported`);
  }
  // The number and the body each name a type: a `TransferContract` body needs 1, for instance, and
  // with 31 it is refused.
  if (type !== tronContractNumber(body.type)) {
    refuse('malformed', contradiction);
  }
  if (permissionId !== 0n) {
    refuse('unsupported', 'Multi-signature permissions are not supported');
  }
  if (data.length > 0) {
    refuse('unsupported', 'Transactions with a memo are not supported');
  }
  // Lengths are never negative, so the sum is above zero as soon as one of these holds anything.
  if (auths.length + scripts.length + provider.length + name.length > 0) {
    refuse('unsupported', 'The transaction carries fields the wallet does not sign');
  }
  // The intent of a call has no place for TRC-10 tokens, so they would leave the wallet without
  // being shown.
  if (body.type === 'TriggerSmartContract' && (body.callTokenValue !== 0n || body.tokenId !== 0n)) {
    refuse('unsupported', 'Sending TRC-10 tokens with a contract call is not supported');
  }
  return body;
}

/** Whether the page's own description leads to the same bytes. */
function describes(json: JsonObject, isVisible: boolean, bytes: Uint8Array): boolean {
  // A description that can't be read counts as one that doesn't match, and the page gets the same
  // refusal for both.
  const described = orNull(() => writeTronRawMessage(tronRawMessageOfJson(json, isVisible)));
  return described !== null && equalBytes(described, bytes);
}

function rawTransactionOf(
  bytes: Uint8Array,
  { expiration, feeLimit }: TronRawMessage,
  body: TronContractBody,
): TronRawTransaction {
  // Kept in a constant on which TypeScript narrows `body`, so that each branch below sees the
  // fields of its own type.
  const isCall = body.type === 'TriggerSmartContract';
  return {
    bytes,
    contract: isCall
      ? {
          type: body.type,
          contract: tronAddressIn(body.contract),
          data: body.data,
          callValue: body.callValue,
        }
      : { type: body.type, to: tronAddressIn(body.to), amount: body.amount },
    expirationMs: Number(expiration),
    feeLimitSun: isCall ? feeLimit : null,
  };
}

/**
 * 21 bytes of which the first is 0x41, the prefix of TRON's main network.
 */
function isAddress(bytes: Uint8Array): boolean {
  return bytes.length === 21 && bytes[0] === 0x41;
}

/** Null for what can't be read, whatever is wrong with it. */
function orNull<T>(read: () => T): T | null {
  try {
    return read();
  } catch {
    // Swallows every error, so `read` should do nothing but read.
    return null;
  }
}

/**
 * The declared `never` lets calls stand in expressions and narrows types after a bare call: past
 * its check, `json.txID` is a string.
 */
function refuse(kind: TronDappTxRefusalKind, detail: string): never {
  throw new TronDappTxRefusal(kind, detail);
}
