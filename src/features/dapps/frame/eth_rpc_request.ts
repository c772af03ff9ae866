import { pageRequestOf } from './page_request_of';

/** What a page asks, as all chains but Zano write it. */
export class EthRpcRequest {
  private constructor(
    readonly method: string,
    /** Undefined when the page gave none. Integers that a number can't hold are a `bigint`. */
    readonly params: unknown,
  ) {}

  static tryParse(payload: string): EthRpcRequest | null {
    const request = pageRequestOf(payload);
    return request && new EthRpcRequest(request.method, request.params);
  }

  /** A parameter by its place; undefined when there is none. */
  at(index: number): unknown {
    return Array.isArray(this.params) ? this.params[index] : undefined;
  }
}
