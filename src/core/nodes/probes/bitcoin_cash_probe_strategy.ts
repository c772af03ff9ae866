import type { Sockets } from '#/platform/sockets/sockets';
import type { ElectrumCall, ElectrumClient } from '../../network/electrum/electrum_client';
import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { bitcoinCashCheckpoints, blockHash, type Checkpoint } from './bitcoin_cash_checkpoints';
import { ElectrumProbeStrategy, electrumHeight } from './electrum_probe_strategy';
import type { ProbeAnswer } from './node_probe_strategy';

/** Servers of Bitcoin and its forks speak alike: the hashes of two blocks tell them apart, asked once an address. */
export class BitcoinCashProbeStrategy extends ElectrumProbeStrategy {
  protected override readonly protocol = 'Bitcoin Cash';
  readonly #checkpoints: readonly Checkpoint[];
  readonly #isBitcoinCash = new Map<string, boolean>();

  constructor(sockets: Sockets, checkpoints = bitcoinCashCheckpoints) {
    super(sockets);
    this.#checkpoints = checkpoints;
  }

  protected override async askChain(
    client: ElectrumClient,
    { address }: DaemonNode,
  ): Promise<Omit<ProbeAnswer, 'latency'>> {
    const checks = this.#isBitcoinCash.has(address) ? [] : this.#checkpoints;
    const [tip, ...headers] = await client.batch([
      ['blockchain.headers.subscribe', []],
      ...checks.map(({ height }): ElectrumCall => ['blockchain.block.header', [height]]),
    ]);
    const isBitcoinCash =
      this.#isBitcoinCash.get(address) ??
      checks.every(({ hash }, index) => blockHash(headers[index]) === hash);
    this.#isBitcoinCash.set(address, isBitcoinCash);
    if (!isBitcoinCash) {
      AppLogger.d(`Bitcoin Cash probe: ${address} is on another chain`);
      return { height: null, wrongChain: true };
    }
    return { height: electrumHeight(tip) };
  }
}
