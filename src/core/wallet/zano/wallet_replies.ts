/*
 * Takes the wallet handle or the seed out of an engine reply that `decodeInvokeResponse` has
 * decoded, and throws a `WalletException` where it is absent.
 */
import { WalletException } from '../../error/exceptions';
import type { JsonObject } from '../../utils/json_object';
import { asOptionalBigInt, firstMember } from '../engine/engine_value';
import { decodeInvokeResponse } from './invoke_protocol';

/** What the engine answers when it took a wallet. `label` is "open", "restore" or "generate". */
export function parseWalletHandle(reply: string, label: string): number {
  const values = decodeInvokeResponse(reply, label);
  const handle = asOptionalBigInt(values.wallet_id);
  if (handle === null) {
    // Names the keys only, so that no value of the reply, such as a seed, gets into the message.
    const keys = Object.keys(values).join(', ');
    throw new WalletException(
      `Zano ${label} response did not contain a wallet handle (top-level keys: [${keys}])`,
    );
  }
  return Number(handle);
}

export function parseSeed(reply: string): string {
  const seed = extractSeed(decodeInvokeResponse(reply, 'generate'));
  // A seed of blanks counts as none, but a good one is returned untrimmed.
  if (seed === null || seed.trim() === '') {
    throw new WalletException('Zano generate response did not contain a seed');
  }
  return seed;
}

export function extractSeed(values: JsonObject): string | null {
  const seed = firstMember(values, 'seed', 'recovery_seed', 'seed_phrase');
  return typeof seed === 'string' ? seed : null;
}
