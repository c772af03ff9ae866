/*
 * Asks an Electrum server for its newest header and, in the same batch, for the headers at the
 * heights of a chain's mark, to tell it from forks. `ask` owns the client and the timing, while
 * `#askChain` judges what comes back. The verdict is remembered by address, so that probes soon
 * after ask for the tip alone.
 */
import type { Sockets } from '#/platform/sockets/sockets';
import { type ElectrumCall, ElectrumClient } from '../../network/electrum/electrum_client';
import { ElectrumEndpoint } from '../../network/electrum/electrum_endpoint';
import { ElectrumRpcException } from '../../network/electrum/electrum_exceptions';
import { isJsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { bearsMark, bitcoinMark, type ChainMark } from './chain_mark';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import { RememberedChains } from './remembered_chains';

const defaultLimitMs = 5_000;

/** For Bitcoin. Each probe has a connection of its own. */
export class ElectrumProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol: string = 'Electrum';
  /**
   * By default a server passes when it lacks the first Bitcoin Cash block, at height 478559.
   * Subclasses replace the mark.
   */
  protected readonly mark: ChainMark = bitcoinMark;
  readonly #sockets: Sockets;
  readonly #isOfChain = new RememberedChains<boolean>();

  constructor(sockets: Sockets) {
    super();
    this.#sockets = sockets;
  }

  protected async ask(node: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    const endpoint = ElectrumEndpoint.tryParse(node.address, node.scheme !== 'tcp');
    if (!endpoint) {
      throw new RangeError('not an Electrum address');
    }
    const limit = deadline ?? defaultLimitMs;
    const client = new ElectrumClient(this.#sockets, endpoint, {
      connectTimeout: limit,
      requestTimeout: limit,
    });
    const start = performance.now();
    try {
      const answer = await this.#askChain(client, node);
      return { latency: performance.now() - start, ...answer };
    } catch (error) {
      // An error told by the server is still an answer, so the node keeps its latency and lacks
      // only a height. Other errors go on to `sample`, which gives a result without a latency.
      if (error instanceof ElectrumRpcException) {
        return { latency: performance.now() - start, height: null };
      }
      throw error;
    } finally {
      client.close();
    }
  }

  async #askChain(client: ElectrumClient, { address }: DaemonNode): Promise<Omit<ProbeAnswer, 'latency'>> {
    const known = this.#isOfChain.get(address);
    const blocks = known === undefined ? this.mark.blocks : [];
    // The headers must come in the order of the mark's blocks, since `bearsMark` pairs them by
    // index.
    const [tip, ...headers] = await client.batch([
      ['blockchain.headers.subscribe', []],
      ...blocks.map(({ height }): ElectrumCall => ['blockchain.block.header', [height]]),
    ]);
    // A remembered false is a verdict too, which `??` keeps. It must not be judged anew, for no
    // headers were asked for then.
    const isOfChain = known ?? bearsMark(this.mark, headers);
    // Only a fresh verdict is stored. Storing a known one again would renew its 30 seconds, and
    // frequent probes would never ask for the chain again.
    if (known === undefined) {
      this.#isOfChain.set(address, isOfChain);
    }
    if (!isOfChain) {
      AppLogger.d(`${this.protocol} probe: ${address} is on another chain`);
      return { height: null, wrongChain: true };
    }
    return { height: electrumHeight(tip) };
  }
}

/** The height in a server's answer to "blockchain.headers.subscribe". */
export function electrumHeight(tip: unknown): number | null {
  return isJsonObject(tip) && Number.isSafeInteger(tip.height) ? Number(tip.height) : null;
}
