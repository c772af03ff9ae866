/*
 * Takes the swap server's answers apart in two steps: `payloadOf` removes the envelope, if there
 * is one, and throws on a refusal; then a reader for the kind of answer checks the fields. Amounts
 * become bigints without passing through a fraction or a rounded number, and required texts must
 * not be empty. Failures are exceptions whose types matter, because the client decides by them
 * whether an accepted swap may have gone through.
 */
import { ServerException } from '#/core/error/exceptions';
import type { JsonServiceAnswer } from '#/core/network/json_service';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { FormatException } from '#/toolkit/format_exception';
import { UnreadableAnswerException } from '../../domain/unreadable_answer_exception';
import type { WireDollarPair, WireOtherPair } from './swap_server_wire';

/** What the server offers to swap, with the ids of both assets. Amounts are in atomic units. */
export interface SwapOffer {
  /**
   * The directions are seen from the swap: `toServer` is what the user gives, `toUser` what the
   * user gets.
   */
  readonly id: string;
  readonly toUserAsset: string;
  readonly toUserAmount: bigint;
  readonly toServerAsset: string;
  readonly toServerAmount: bigint;
  /** Milliseconds since the epoch. */
  readonly expiresAt: number;
}

export interface SwapAcceptance {
  readonly txId: string;
  readonly status: string | null;
}

/** What an answer holds, with or without an envelope. Throws when the envelope tells of a refusal. */
export function payloadOf(call: string, { body }: JsonServiceAnswer): unknown {
  // A bare list or text has no envelope and is the payload itself.
  if (!isJsonObject(body)) {
    return body;
  }
  const { message, payload, status } = body;
  // An integer `status` marks an envelope. The text "sent" in an acceptance isn't one, so it
  // doesn't count as a refusal. `{status: 404, message: "No such pair"}` throws with the server's
  // words and 404; without a message the exception has a text of its own.
  if (Number.isInteger(status) && status !== 200) {
    throw (message ?? null) === null
      ? new UnreadableAnswerException(`Swap server ${call} failed`, Number(status))
      : new ServerException(`${message}`, Number(status));
  }
  // Looks for the key and not for a value, so a payload of null is passed on as null and isn't
  // mistaken for an answer without an envelope.
  return Object.hasOwn(body, 'payload') ? payload : body;
}

export function readOffer(payload: unknown): SwapOffer {
  if (!isJsonObject(payload)) {
    throw new UnreadableAnswerException('Swap server quote returned a non-object payload');
  }
  const read = textsOf(payload, 'Swap server response');
  const { expiryTime } = payload;
  // `Number('')` is 0, which would pass as a time, so a blank text is made NaN first.
  // "1767225600000" becomes that number, and "soon" becomes NaN and is refused below.
  const expiresAt = typeof expiryTime === 'string' ? Number(expiryTime.trim() || Number.NaN) : expiryTime;
  return {
    id: read('id'),
    toUserAsset: read('toUserAsset'),
    toUserAmount: atomicFrom(payload, 'toUserAmountBigInt'),
    toServerAsset: read('toServerAsset'),
    toServerAmount: atomicFrom(payload, 'toServerAmountBigInt'),
    expiresAt:
      typeof expiresAt === 'number' && Number.isSafeInteger(expiresAt)
        ? expiresAt
        : missing('Swap server response', 'expiryTime'),
  };
}

export function readDollarPairs(payload: unknown): WireDollarPair[] {
  return rowsOf('get-possible-swaps', payload).map((row) => {
    // A row that is no object has been left out by now, but an object without one of its texts
    // fails the whole list.
    const read = textsOf(row, 'Swap pairs response');
    return { assetName: read('assetName'), assetId: read('assetId') };
  });
}

export function readOtherPairs(payload: unknown): WireOtherPair[] {
  return rowsOf('get-possible-other-swaps', payload).map((row) => {
    const read = textsOf(row, 'Swap pairs response');
    return {
      assetName: read('assetName'),
      assetId: read('assetId'),
      assetNameCounter: read('assetNameCounter'),
      assetIdCounter: read('assetIdCounter'),
    };
  });
}

export function readAcceptance(payload: unknown): SwapAcceptance {
  // A payload that is just the id is put into an object, so that both forms take the same path.
  const accepted: JsonObject = isJsonObject(payload) ? payload : { txId: payload };
  // `??` passes over null and undefined but not over an empty text: with `tx_id` empty, the later
  // names aren't tried and the answer counts as having no id.
  const txId = accepted.tx_id ?? accepted.txId ?? accepted.txid ?? accepted.tx_hash;
  if (typeof txId !== 'string' || txId === '') {
    // `acceptSwapOffer` doesn't take this for a refusal, so a success without an id is reported as
    // uncertain.
    throw new FormatException('no tx id; swap not confirmed');
  }
  return { txId, status: typeof accepted.status === 'string' ? accepted.status : null };
}

function rowsOf(call: string, payload: unknown): JsonObject[] {
  if (!Array.isArray(payload)) {
    throw new UnreadableAnswerException(`Swap ${call} returned a non-list payload`);
  }
  return payload.filter(isJsonObject);
}

/**
 * Binds the object and the name of the answer, so that each read needs just the key and the error
 * tells both.
 */
function textsOf(json: JsonObject, answer: string): (key: string) => string {
  return (key) => {
    const value = json[key];
    return typeof value === 'string' && value !== '' ? value : missing(answer, key);
  };
}

/**
 * Returning `never` lets a call stand where a value is expected, as in the conditional expressions
 * above.
 */
function missing(answer: string, key: string): never {
  throw new UnreadableAnswerException(`${answer} missing/invalid "${key}"`);
}

function atomicFrom(json: JsonObject, key: string): bigint {
  const value = json[key];
  // Above 2^53 - 1 a number may already have lost digits, so it is refused and not converted. A
  // fraction such as 1.5 fails the same test and ends in the error below.
  if (typeof value === 'bigint' || (typeof value === 'number' && Number.isSafeInteger(value))) {
    return BigInt(value);
  }
  if (typeof value !== 'string') {
    throw new UnreadableAnswerException(
      `Swap server sent ${key} as ${typeof value}; expected an atomic string/int`,
    );
  }
  const text = value.trim();
  // `BigInt` alone would read an empty text as 0 and accept "0x10" as 16. The pattern admits
  // decimal digits with an optional sign; it checks the form and not the range.
  if (!/^[-+]?\d+$/.test(text)) {
    throw new UnreadableAnswerException(`Swap server sent an unparseable ${key}: "${value}"`);
  }
  return BigInt(text);
}
