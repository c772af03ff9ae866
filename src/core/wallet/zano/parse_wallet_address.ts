import { isJsonObject, type JsonObject } from '../../utils/json_object';

/** The address in what the engine tells of its wallet. Null when there is none. */
export function parseWalletAddress(info: JsonObject): string | null {
  const { address } = isJsonObject(info.wi) ? info.wi : info;
  return typeof address === 'string' ? address : null;
}
