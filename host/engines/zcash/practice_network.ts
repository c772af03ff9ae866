import type { BroadcastAnswer } from '#/platform/engines/broadcast_answer';
import type { ZcashEngineServerInfo, ZcashNoServer } from '#/platform/engines/zcash_calls';
import { EngineRefusal } from '../engine_refusal';
import { isNodeAmong, isNodeLost } from '../node_reach';
import type { Ledger } from './ledger';
import type { PracticeSettings } from './practice_settings';
import type { TransactionRequest } from './transaction';

/** Nothing was asked there. */
class NodeLost extends EngineRefusal {}

/** What `work` gives, unless it finds no node. */
export async function orNoServer<T>(work: Promise<T>): Promise<T | ZcashNoServer> {
  try {
    return await work;
  } catch (error) {
    if (error instanceof NodeLost) {
      return { kind: 'noServer', reason: error.message };
    }
    throw error;
  }
}

/** How far the chain is that forked nodes serve. */
const otherChainHeight = 2_000_000;

/** The ledger as nodes tell of it: whatever their address, they are played by the engine. */
export class PracticeNetwork {
  readonly #ledger: Ledger;
  readonly #settings: () => PracticeSettings;

  constructor(ledger: Ledger, settings: () => PracticeSettings) {
    this.#ledger = ledger;
    this.#settings = settings;
  }

  /** The node's latest block. */
  async tip(node: string): Promise<number> {
    const { blocksBehind = {}, forkedNodes = [] } = this.#settings();
    if (isNodeLost(this.#settings(), node)) {
      throw new NodeLost(`${node} can't be reached.`);
    }
    if (isNodeAmong(forkedNodes, node)) {
      return otherChainHeight;
    }
    const [, behind = 0] =
      Object.entries(blocksBehind).find(([address]) => isNodeAmong([address], node)) ?? [];
    return (await this.#ledger.height()) - behind;
  }

  async info(node: string): Promise<ZcashEngineServerInfo> {
    const start = performance.now();
    const blockHeight = await this.tip(node);
    const isForked = isNodeAmong(this.#settings().forkedNodes ?? [], node);
    return {
      chainName: isForked ? 'test' : 'main',
      blockHeight,
      estimatedHeight: isForked ? blockHeight : await this.#ledger.height(),
      consensusBranchId: '77190ad9',
      vendor: 'practice',
      version: '1',
      latencyMs: Math.max(1, Math.round(performance.now() - start)),
    };
  }

  /** The same transaction can come again. When it throws, nobody knows. */
  async submit(node: string, transaction: TransactionRequest): Promise<BroadcastAnswer> {
    const { refusal } = this.#settings();
    if (isNodeLost(this.#settings(), node)) {
      return { outcome: 'unsent', reason: `${node} can't be reached.` };
    }
    if (refusal !== undefined) {
      return { outcome: 'refused', reason: refusal };
    }
    return this.#ledger.offer(transaction);
  }
}
