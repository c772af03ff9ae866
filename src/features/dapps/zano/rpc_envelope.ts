import type { JsonObject } from '#/core/utils/json_object';

/** What comes from the wallet's engine reaches pages as if they had asked it themselves. */
export function rpcEnvelope(result: JsonObject): JsonObject {
  return { data: { id: '0', jsonrpc: '2.0', result } };
}
