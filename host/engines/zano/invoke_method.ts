/*
 * Checks the request's form before it queues, so a malformed one throws at once, while an unknown
 * method is refused when its turn comes.
 */
import { isJsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { EngineRefusal } from '../engine_refusal';
import type { CallAnswers } from './call_answers';
import { walletMethods } from './wallet_methods';
import type { WalletSlot } from './wallet_slot';

/** Answers a request such as `{"method":"store","params":{}}`. */
export function invokeMethod(
  slot: WalletSlot,
  answers: CallAnswers,
  handle: number,
  text: string,
): Promise<string> {
  const request = parseJson(text);
  const { method, params } = isJsonObject(request) ? request : {};
  if (typeof method !== 'string' || !isJsonObject(params)) {
    throw new TypeError('This is no request for a method.');
  }
  // Taken before queueing, so the work learns when it was asked for.
  const askedAt = Date.now();
  return answers.inTurn(method, async (reset) => {
    // Inherited names such as toString are no methods.
    const work = Object.hasOwn(walletMethods, method) ? walletMethods[method] : undefined;
    if (!work) {
      throw new EngineRefusal(`there is no method "${method}"`);
    }
    // This comes before refreshedWallet, so the method answers BUSY during a long refresh, where a
    // transfer waits.
    if (method === 'get_restore_info' && (await slot.wallet(handle)).scan.isInLongRefresh) {
      throw new EngineRefusal('BUSY');
    }
    return work(await slot.refreshedWallet(handle, reset), params, askedAt);
  });
}
