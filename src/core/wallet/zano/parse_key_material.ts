/*
 * Picks the wallet's keys and seed out of the engine's wallet info, whether that comes bare or
 * wrapped in `result`. A missing section is read as an empty object, so what it would hold ends as
 * empty text and not as an error.
 */
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { textOrEmpty } from '../engine/engine_value';
import { WalletKeyMaterial } from '../wallet_key_material';

export function parseKeyMaterial(info: JsonObject): WalletKeyMaterial {
  const root = objectIn(info, 'result') ?? info;
  const extended = objectIn(root, 'wi_extended') ?? {};
  // Its view key serves only when `wi_extended` has none.
  const basic = objectIn(root, 'wi') ?? {};
  return new WalletKeyMaterial({
    seed: textOrEmpty(extended.seed),
    secretViewKey: textOrEmpty(extended.view_private_key) || textOrEmpty(basic.view_sec_key),
    publicViewKey: textOrEmpty(extended.view_public_key),
    secretSpendKey: textOrEmpty(extended.spend_private_key),
    publicSpendKey: textOrEmpty(extended.spend_public_key),
    isWatchOnly: basic.is_watch_only === true,
  });
}

function objectIn(values: JsonObject, name: string): JsonObject | null {
  const value = values[name];
  return isJsonObject(value) ? value : null;
}
