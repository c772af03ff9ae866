import type { Sockets } from '#/platform/sockets/sockets';
import { ElectrumClient } from '../../network/electrum/electrum_client';
import { ElectrumEndpoint } from '../../network/electrum/electrum_endpoint';
import { ElectrumRpcException } from '../../network/electrum/electrum_exceptions';
import { isJsonObject } from '../../utils/json_object';
import type { DaemonNode } from '../daemon_node';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';

const defaultLimitMs = 5_000;

type ChainAnswer = Omit<ProbeAnswer, 'latency'>;

/** For Bitcoin. Each probe has a connection of its own. */
export class ElectrumProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol: string = 'Electrum';
  readonly #sockets: Sockets;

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
      const answer = await this.askChain(client, node);
      return { latency: performance.now() - start, ...answer };
    } catch (error) {
      if (error instanceof ElectrumRpcException) {
        return { latency: performance.now() - start, height: null };
      }
      throw error;
    } finally {
      client.close();
    }
  }

  protected async askChain(client: ElectrumClient, _node: DaemonNode): Promise<ChainAnswer> {
    return { height: electrumHeight(await client.call('blockchain.headers.subscribe')) };
  }
}

/** The height in a server's answer to "blockchain.headers.subscribe". */
export function electrumHeight(tip: unknown): number | null {
  return isJsonObject(tip) && Number.isSafeInteger(tip.height) ? Number(tip.height) : null;
}
