import { createServer, type Server, type Socket } from 'node:net';
import { createInterface } from 'node:readline';
import { createServer as createSecureServer } from 'node:tls';
import { jsonMember } from '#/core/utils/json_member';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import type { IssuedCertificate } from '../../host/testing/certificate_authority';
import { answerRpc, type RpcMethods } from '../servers/json_rpc';
import { type ChainNode, drip, LocalServer } from '../servers/local_server';
import { electrumMethods } from './electrum_methods';
import { ElectrumSubscriptions } from './electrum_subscriptions';
import { bitcoinCashRules } from './local_chain/bitcoin_cash_rules';
import { bitcoinRules } from './local_chain/bitcoin_rules';
import { LocalChain } from './local_chain/local_chain';

/** A moment at which a connection breaks: when a request arrives, after its work was done, or within its answer. */
export interface Break {
  readonly method: string;
  readonly when: 'asked' | 'done' | 'answering';
}

/**
 * For Bitcoin and Bitcoin Cash, over a chain that several servers can share:
 *
 *     const server = await startServer(new ElectrumServer(new LocalChain(bitcoinCashRules)));
 *     server.chain.pay(address, 50_000n);
 *     server.refusal = 'dust'; // takes no transaction, and says so
 *     server.breaks = { method: 'blockchain.transaction.broadcast', when: 'done' }; // takes it, and says nothing
 */
export class ElectrumServer extends LocalServer implements ChainNode {
  isOnWrongChain = false;
  /** It hasn't heard of so many of the latest blocks. */
  blocksBehind = 0;
  refusal: string | null = null;
  breaks: Break | null = null;
  /** Sends transactions that are not what was asked for, or tells of payments to every script. */
  lie: 'transactions' | 'histories' | null = null;
  /** Satoshis a byte by the number of blocks that a payment may wait. Without any, the server can't tell. */
  feeRates: Readonly<Record<number, number>> = { 2: 12, 6: 8, 24: 3 };
  relayFee = 1;
  /** Ends the connection when more requests come in one array. 0: it knows no arrays. */
  longestArray = 20;
  /** In characters, for all that one message asks: what is beyond is refused. */
  largestAnswer = 1_000_000;

  protected readonly plainScheme = 'tcp';
  protected readonly secureScheme = 'ssl';
  readonly #clients = new Map<Socket, ElectrumSubscriptions>();
  readonly #otherChain: LocalChain;
  readonly methods: RpcMethods;

  constructor(
    readonly chain = new LocalChain(),
    certificate: IssuedCertificate | null = null,
  ) {
    super(certificate);
    this.#otherChain = new LocalChain(chain.rules === bitcoinRules ? bitcoinCashRules : bitcoinRules);
    this.methods = electrumMethods(this);
    chain.changes.listen(() => this.#tellNews());
  }

  /** The chain that it tells of. */
  get shownChain(): LocalChain {
    return this.isOnWrongChain ? this.#otherChain : this.chain;
  }

  get height(): number {
    return this.shownChain.height - this.blocksBehind;
  }

  /** Above the chain's height, new blocks are mined. */
  set height(height: number) {
    this.chain.mine(Math.max(0, height - this.chain.height));
    this.blocksBehind = this.chain.height - height;
  }

  /** The 80 bytes of a block header in hexadecimal. */
  header(height: number): string {
    return this.shownChain.header(height);
  }

  /** Tells every client something that it did not ask for. */
  notify(method: string, params?: readonly unknown[]): void {
    for (const client of this.#clients.keys()) {
      tell(client, method, params);
    }
  }

  protected createServer(): Server {
    const listener = (client: Socket) => {
      const subscriptions = new ElectrumSubscriptions(this.methods);
      this.#clients.set(client, subscriptions);
      client.on('error', () => {});
      client.on('close', () => this.#clients.delete(client));
      createInterface(client)
        .on('line', (line) => void this.#respond(client, subscriptions, line))
        // It repeats those of its client.
        .on('error', () => {});
    };
    return this.certificate ? createSecureServer(this.certificate, listener) : createServer(listener);
  }

  async #respond(client: Socket, subscriptions: ElectrumSubscriptions, line: string): Promise<void> {
    const breaks = this.breaks && line.includes(`"${this.breaks.method}"`) ? this.breaks.when : null;
    // Other text comes from a client that begins a TLS handshake here, for example.
    if (
      !/^[{[]/.test(line) ||
      breaks === 'asked' ||
      lengthOfArray(line) > (this.isLimited ? 0 : this.longestArray)
    ) {
      client.destroy();
      return;
    }
    const answer = answerRpc(subscriptions.methods, line, this.requests);
    const text = await this.reply(writeJson(withoutExcess(answer, this.largestAnswer)));
    if (this.isEndless) {
      await drip(client);
    } else if (breaks === null) {
      client.write(`${text}\n`);
    } else {
      client.end(breaks === 'answering' ? text.slice(0, text.length / 2) : '');
    }
  }

  #tellNews(): void {
    if (this.isSilent) {
      return;
    }
    for (const [client, subscriptions] of this.#clients) {
      for (const { method, params } of subscriptions.takeNews()) {
        tell(client, method, params);
      }
    }
  }
}

function lengthOfArray(line: string): number {
  const message = line.startsWith('[') ? parseJson(line) : null;
  return Array.isArray(message) ? Math.max(1, message.length) : 0;
}

/** Refuses each answer that makes all of them together too large. */
function withoutExcess(answer: unknown, largest: number): unknown {
  let size = 0;
  const checked = [answer].flat().map((one) => {
    size += writeJson(one).length;
    const error = { code: -32_600, message: `response too large (at least ${size} bytes)` };
    return size > largest ? { jsonrpc: '2.0', id: jsonMember(one, 'id'), error } : one;
  });
  return Array.isArray(answer) ? checked : checked[0];
}

function tell(client: Socket, method: string, params?: readonly unknown[]): void {
  client.write(`${writeJson({ jsonrpc: '2.0', method, params })}\n`);
}
