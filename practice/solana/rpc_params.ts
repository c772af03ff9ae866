import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { RpcError } from '../servers/json_rpc';

export function listIn(params: unknown): readonly unknown[] {
  if (!Array.isArray(params)) {
    throw new RpcError(-32602, 'Invalid params: not a list');
  }
  return params;
}

/** The texts in a list, an address or a signature each. */
export function textsIn<Text extends string>(params: unknown): readonly Text[] {
  return listIn(params).map((text) => {
    if (typeof text !== 'string') {
      throw new RpcError(-32602, `Invalid params: ${text} is not text`);
    }
    return text as Text;
  });
}

/** Mostly the last one. */
export function optionsIn(param: unknown): JsonObject {
  return isJsonObject(param) ? param : {};
}
