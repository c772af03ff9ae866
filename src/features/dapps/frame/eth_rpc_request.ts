import { isJsonObject } from '#/core/utils/json_object';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { longestPayload } from './dapp_tab';

/** What a page asks, as all chains but Zano write it. */
export class EthRpcRequest {
  private constructor(
    readonly method: string,
    /** Undefined when the page gave none. Integers that a number can't hold are a `bigint`. */
    readonly params: unknown,
  ) {}

  static tryParse(payload: string): EthRpcRequest | null {
    const json = payload.length > longestPayload ? null : parseJsonOrNull(payload);
    return isJsonObject(json) && typeof json.method === 'string' && json.method !== ''
      ? new EthRpcRequest(json.method, json.params)
      : null;
  }

  /** A parameter by its place; undefined when there is none. */
  at(index: number): unknown {
    return Array.isArray(this.params) ? this.params[index] : undefined;
  }
}
