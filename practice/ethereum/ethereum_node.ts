import { jsonMember } from '#/core/utils/json_member';
import { isJsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import type { IssuedCertificate } from '../../host/testing/certificate_authority';
import type { RpcMethods } from '../servers/json_rpc';
import { JsonRpcServer } from '../servers/json_rpc_server';
import type { ChainNode } from '../servers/local_server';
import { type EthereumChain, firstHeight } from './ethereum_chain';

const historyPath = '/eth/history';

/**
 * A node of Ethereum. Alone it tells its height and its chain; over an `EthereumChain` it does all that a real one does,
 * and is an indexer of the history too, except for what a test gives it to do otherwise:
 *
 *     node.methods.eth_call = () => { throw new RpcError(3, 'execution reverted'); };
 *     node.faults = { eth_sendRawTransaction: { losesAnswer: true } }; // takes payments, and says nothing
 */
export class EthereumNode extends JsonRpcServer implements ChainNode {
  isOnWrongChain = false;
  /** It hasn't heard of so many of the latest blocks. */
  blocksBehind = 0;
  readonly #chain: EthereumChain | null;
  #height = firstHeight;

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

  /** A question about the history is named after its action. */
  protected override nameOf(url: URL, body: string): string {
    return url.pathname === historyPath ? (url.searchParams.get('action') ?? '') : super.nameOf(url, body);
  }

  protected override answer(url: URL, body: string): unknown {
    const name = this.nameOf(url, body);
    const chain = this.#chain;
    if (chain && url.pathname === historyPath) {
      this.requests.push(name);
      return chain.indexer.answer(url.searchParams);
    }
    if (!chain || url.pathname !== this.path || this.methods[name]) {
      return super.answer(url, body);
    }
    const batch = parseJson(body);
    if (Array.isArray(batch)) {
      return Promise.all(batch.map((request) => this.answer(url, writeJson(request))));
    }
    this.requests.push(name);
    return this.#ask(chain, body);
  }

  async #ask(chain: EthereumChain, body: string): Promise<unknown> {
    if (this.blocksBehind === 0) {
      return parseJson(await chain.forward(body));
    }
    const latest = quantity(Math.max(this.height, firstHeight));
    const answer = parseJson(await chain.forward(body.replaceAll('"latest"', `"${latest}"`)));
    const block = jsonMember(answer, 'result', 'blockNumber');
    return isJsonObject(answer) && Number(block) > this.height ? { ...answer, result: null } : answer;
  }
}

function quantity(value: number): string {
  return `0x${value.toString(16)}`;
}
