import type { Server } from 'node:net';
import { jsonMember } from '#/core/utils/json_member';
import { parseJson } from '#/core/utils/parse_json';
import type { IssuedCertificate } from '../../host/testing/certificate_authority';
import { answerRpc, type RpcMethods } from '../servers/json_rpc';
import { JsonRpcServer } from '../servers/json_rpc_server';
import type { ChainNode } from '../servers/local_server';
import { firstSlot } from './chain_figures';
import { heliusMethods } from './helius_methods';
import type { SolanaChain } from './solana_chain';
import { solanaMethods } from './solana_methods';
import { SolanaSubscriptions } from './solana_subscriptions';
import { SolanaView } from './solana_view';

const mainnet = '5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d';
const devnet = 'EtWTRABZaYq6iMfeYKouRu166VU2xqa1wcaWoxPkrZBG';
/** The maker's proxy to Helius lies there. */
const heliusPath = '/solana/rpc';

/**
 * A node of Solana. Alone it tells its height and its chain; over a `SolanaChain` it does all that a wallet asks of one,
 * live updates included, and with a path of its own it is Helius too. A test can give it to do otherwise:
 *
 *     node.methods.simulateTransaction = () => { throw new RpcError(-32005, 'Node is behind'); };
 *     node.faults = { sendTransaction: { losesAnswer: true } }; // takes payments, and says nothing
 *     node.dropsTransactions = true; // takes payments, and nothing comes of them
 *     node.updates?.break();
 */
export class SolanaNode extends JsonRpcServer implements ChainNode {
  isOnWrongChain = false;
  /** It takes transactions and passes them on to nobody. */
  dropsTransactions = false;
  /** Its WebSockets take all and say nothing, not even that they are there. */
  tellsNoChanges = false;
  /** It hasn't heard of so many of the latest blocks. */
  blocksBehind = 0;
  /** Its WebSockets. */
  readonly updates: SolanaSubscriptions | null = null;
  readonly methods: RpcMethods = {
    getSlot: () => this.height,
    getGenesisHash: () => (this.isOnWrongChain ? devnet : mainnet),
  };
  readonly #heliusMethods: RpcMethods = {};
  readonly #chain: SolanaChain | null;
  #height = firstSlot;

  constructor(certificate: IssuedCertificate | null = null, chain: SolanaChain | null = null) {
    super(certificate);
    this.#chain = chain;
    if (chain) {
      const view = new SolanaView(chain, this);
      const updates = new SolanaSubscriptions(view, () => this.isSilent || this.tellsNoChanges);
      chain.changes.listen((changed) => updates.tell(changed));
      this.updates = updates;
      Object.assign(this.methods, solanaMethods(view));
      this.#heliusMethods = heliusMethods(view);
    }
  }

  /** In slots. */
  get height(): number {
    return (this.#chain?.slot ?? this.#height) - this.blocksBehind;
  }

  set height(height: number) {
    if (this.#chain) {
      this.blocksBehind = this.#chain.slot - height;
    } else {
      this.#height = height;
    }
  }

  protected override createServer(): Server {
    const server = super.createServer();
    this.updates?.serve(server);
    return server;
  }

  /** Of a batch the method that has a fault. */
  protected override nameOf(_url: URL, body: string): string {
    const names = methodsIn(body);
    return names.find((name) => this.faults[name]) ?? names[0] ?? '';
  }

  protected override answer(url: URL, body: string): unknown {
    const names = methodsIn(body);
    if (new Set(names).size < names.length) {
      // As public nodes do.
      const error = { code: -32600, message: 'A batch must not hold a method twice' };
      return { jsonrpc: '2.0', error, id: null };
    }
    return url.pathname === heliusPath
      ? answerRpc({ ...this.#heliusMethods, ...this.methods }, body, this.requests)
      : super.answer(url, body);
  }
}

function methodsIn(body: string): readonly string[] {
  return [parseJson(body)].flat().map((request) => String(jsonMember(request, 'method')));
}
