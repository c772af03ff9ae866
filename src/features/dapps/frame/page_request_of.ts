import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { longestPayload } from './dapp_tab';

type PageRequest = JsonObject & { readonly method: string };

/** What a page asks, on any chain. Null for what names no method. */
export function pageRequestOf(payload: string): PageRequest | null {
  const json = payload.length > longestPayload ? null : parseJsonOrNull(payload);
  return isPageRequest(json) ? json : null;
}

function isPageRequest(json: unknown): json is PageRequest {
  return isJsonObject(json) && typeof json.method === 'string' && json.method !== '';
}
