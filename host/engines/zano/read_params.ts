/*
 * Takes single members out of a call's parameters and gives them back as checked values, or
 * refuses the call. Texts and amounts may be absent and then get a default, whereas lists and
 * plain objects must be there. The readers for assets, payees and fees build on the text and
 * amount readers, so those defaults reach them too.
 */
import { readPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import type { Asset } from '#/core/assets/asset';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { EngineRefusal } from '../engine_refusal';
import { practiceAsset } from './practice_assets';
import type { Amount } from './transaction';

/**
 * The top of a signed 64-bit integer, 9223372036854775807; an amount equal to it still passes.
 */
const largestAmount = 2n ** 63n - 1n;

/** Empty when it is left out. */
export function textIn(params: JsonObject, name: string): string {
  const value = params[name] ?? '';
  if (typeof value !== 'string') {
    throw new EngineRefusal(`"${name}" is not a text`);
  }
  return value;
}

/** In atomic units; 0 when it is left out. */
export function amountIn(params: JsonObject, name: string): bigint {
  const value = params[name] ?? 0;
  // A number must be a safe integer, since beyond 2^53 - 1 it may already have been rounded;
  // larger amounts have to come as a bigint. Whatever else arrives, such as 1.5 or the text "5",
  // becomes -1 and fails the range check below.
  const amount = typeof value === 'bigint' || Number.isSafeInteger(value) ? BigInt(value as number) : -1n;
  if (amount < 0n || amount > largestAmount) {
    throw new EngineRefusal(`"${name}" is not an amount`);
  }
  return amount;
}

/**
 * An absent list is refused, while an empty one passes.
 */
export function textsIn(params: JsonObject, name: string): readonly string[] {
  const value = params[name];
  if (!Array.isArray(value) || !value.every((one) => typeof one === 'string')) {
    throw new EngineRefusal(`"${name}" is not a list of texts`);
  }
  return value;
}

export function objectIn(params: JsonObject, name: string): JsonObject {
  const value = params[name];
  if (!isJsonObject(value)) {
    throw new EngineRefusal(`"${name}" is not an object`);
  }
  return value;
}

export function objectsIn(params: JsonObject, name: string): readonly JsonObject[] {
  const value = params[name];
  if (!Array.isArray(value) || !value.every(isJsonObject)) {
    throw new EngineRefusal(`"${name}" is not a list of objects`);
  }
  return value;
}

export function assetIn(params: JsonObject): Asset {
  return practiceAsset(textIn(params, 'asset_id'));
}

export function assetAmountIn(params: JsonObject): Amount {
  return { assetId: assetIn(params).id, amount: amountIn(params, 'amount') };
}

/** The owner that an address names, and the payment id that it may carry. */
export function payeeIn(params: JsonObject, name: string) {
  const payee = readPracticeAddress(textIn(params, name));
  if (!payee) {
    throw new EngineRefusal(`"${name}" is not an address of the practice ledger`);
  }
  return { owner: payee.address, paymentId: payee.paymentId };
}

/** The network takes no smaller one. */
export function feeIn(params: JsonObject, name = 'fee'): bigint {
  const fee = amountIn(params, name);
  // An absent fee arrives here as 0 and gets no default of its own. A fee equal to the minimum is
  // accepted.
  if (fee < ZanoProtocol.feeAtomic) {
    throw new EngineRefusal('the fee is too small');
  }
  return fee;
}
