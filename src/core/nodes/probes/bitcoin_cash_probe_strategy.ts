import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { Sockets } from '#/platform/sockets/sockets';
import { sha256 } from '../../crypto/sha256';
import type { ElectrumCall, ElectrumClient } from '../../network/electrum/electrum_client';
import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { ElectrumProbeStrategy, electrumHeight } from './electrum_probe_strategy';
import type { ProbeAnswer } from './node_probe_strategy';

/** A block of the chain, with its hash as it is written. */
export interface Checkpoint {
  readonly height: number;
  readonly hash: string;
}

/** The first block after the chain parted from Bitcoin, and a later one that other forks of it lack. */
const mainnetCheckpoints: readonly Checkpoint[] = [
  { height: 478_559, hash: '000000000000000000651ef99cb9fcbe0dadde1d424bd9f15ff20136191a5eec' },
  { height: 950_000, hash: '00000000000000000046655be4cd21fd8ee3c59cf9218f3b349c5ea78538fabf' },
];

/** Servers of Bitcoin and its forks speak alike: the hashes of two blocks tell them apart, asked once an address. */
export class BitcoinCashProbeStrategy extends ElectrumProbeStrategy {
  protected override readonly protocol = 'Bitcoin Cash';
  readonly #checkpoints: readonly Checkpoint[];
  readonly #isBitcoinCash = new Map<string, boolean>();

  constructor(sockets: Sockets, checkpoints = mainnetCheckpoints) {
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

/** Null when there is no header in hexadecimal. */
function blockHash(header: unknown): string | null {
  if (typeof header !== 'string' || !/^([0-9a-f]{2})+$/i.test(header)) {
    return null;
  }
  return bytesToHex(sha256(sha256(hexToBytes(header))).reverse());
}
