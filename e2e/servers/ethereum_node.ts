import { jsonMember } from '#/core/utils/json_member';
import { isJsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import type { IssuedCertificate } from '../../host/testing/certificate_authority';
import type { EthereumChain } from './ethereum_chain';
import type { RpcMethods } from './json_rpc';
import { JsonRpcServer } from './json_rpc_server';
import type { ChainNode } from './local_server';

/**
 * A node of Ethereum. Alone it tells its height and its chain; over an `EthereumChain` it does all that a real one does,
 * except for what a test gives it to do otherwise:
 *
 *     node.methods.eth_call = () => { throw new RpcError(3, 'execution reverted'); };
 *     node.faults = { eth_sendRawTransaction: { losesAnswer: true } }; // takes payments, and says nothing
 */
export class EthereumNode extends JsonRpcServer implements ChainNode {
  isOnWrongChain = false;
  /** It hasn't heard of so many of the latest blocks. */
  blocksBehind = 0;
  readonly #chain: EthereumChain | null;
  #height = 24_000_000;

  constructor(certificate: IssuedCertificate | null = null, chain: EthereumChain | null = null) {
    super(certificate);
    this.#chain = chain;
  }

  readonly methods: RpcMethods = {
    eth_blockNumber: () => quantity(this.height),
    eth_chainId: () => quantity(this.isOnWrongChain ? 56 : 1),
  };

  get height(): number {
    return (this.#chain?.height ?? this.#height) - this.blocksBehind;
  }

  set height(height: number) {
    if (this.#chain) {
      this.blocksBehind = this.#chain.height - height;
    } else {
      this.#height = height;
    }
  }

  protected override answer(url: URL, body: string): unknown {
    const method = this.nameOf(url, body);
    if (!this.#chain || url.pathname !== this.path || method === 'undefined' || this.methods[method]) {
      return super.answer(url, body);
    }
    this.requests.push(method);
    return this.#ask(this.#chain, body);
  }

  async #ask(chain: EthereumChain, body: string): Promise<unknown> {
    if (this.blocksBehind === 0) {
      return parseJson(await chain.forward(body));
    }
    const answer = parseJson(await chain.forward(body.replaceAll('"latest"', `"${quantity(this.height)}"`)));
    const block = jsonMember(answer, 'result', 'blockNumber');
    return isJsonObject(answer) && Number(block) > this.height ? { ...answer, result: null } : answer;
  }
}

function quantity(value: number): string {
  return `0x${value.toString(16)}`;
}
