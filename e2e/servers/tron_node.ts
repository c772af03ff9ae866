/*
 * Serves blocks that are computed from their number, so none are stored. The path picks the
 * handler, and the parsed body is its parameter.
 */
import { isJsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { HttpServer } from './http_server';
import type { RpcMethods } from './json_rpc';
import type { ChainNode } from './local_server';

const mainnetGenesis = '00000000000000001ebf88508a03865c71d452e25f4d51194196a1d22b6653dc';
const testnetGenesis = '0000000000000000d698d4192c56cb6be724a558448e2684802de4d6cd8690dc';

export class TronNode extends HttpServer implements ChainNode {
  height = 80_000_000;
  isOnWrongChain = false;

  /** By path. */
  readonly methods: RpcMethods = {
    '/wallet/getnowblock': () => this.#block(this.height),
    '/wallet/getblockbynum': (params) => this.#block(isJsonObject(params) ? Number(params.num) : 0),
  };

  /**
   * Unknown paths are recorded too. They give undefined, hence a 404, and their body isn't parsed.
   */
  protected answer({ pathname }: URL, body: string): unknown {
    this.requests.push(pathname);
    return this.methods[pathname]?.(parseJson(body));
  }

  /**
   * The ID is the number in 16 hexadecimal digits, then the genesis ID from its 17th digit on:
   * 80,000,000 begins with 0000000004c4b400. Both genesis IDs start with 16 zeros, so block 0 gets
   * exactly the genesis ID.
   */
  #block(number: number) {
    const genesis = this.isOnWrongChain ? testnetGenesis : mainnetGenesis;
    return {
      blockID: number.toString(16).padStart(16, '0') + genesis.slice(16),
      block_header: { raw_data: { number, timestamp: 1_529_891_469_000 + number * 3_000 } },
    };
  }
}
