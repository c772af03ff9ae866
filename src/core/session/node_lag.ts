import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import type { DaemonNode } from '../nodes/daemon_node';
import type { NodeSelectionService } from '../nodes/node_selection_service';
import { AppLogger } from '../utils/logger';

/** Between two comparisons. It is shorter while the node is behind, so that the warning ends in time. */
const periodMs = { whileWell: 300_000, whileBehind: 30_000 };

export type ComparedNodes = Pick<NodeSelectionService, 'blocksBehind' | 'pickAgain'>;

/** Compares the node that a synced wallet is at with the others, again and again. */
export class NodeLag {
  readonly #nodes: ComparedNodes;
  readonly #onCompared: () => void;
  #node: DaemonNode | null = null;
  /** Only the latest comparison counts. */
  #comparison = Symbol('none');
  #blocks = 0;
  #isSilent = false;
  #cancelTimer: Cancel = () => {};

  constructor(nodes: ComparedNodes, onCompared: () => void) {
    this.#nodes = nodes;
    this.#onCompared = onCompared;
  }

  /** How many blocks the node lacks. */
  get blocks(): number {
    return this.#blocks;
  }

  /** It gave no answer of use when it was last compared. */
  get isSilent(): boolean {
    return this.#isSilent;
  }

  /** Does nothing when it follows the node already. */
  follow(node: DaemonNode): void {
    if (!this.#node) {
      this.#node = node;
      void this.#compare(node);
    }
  }

  /** For somebody who looks at it now. */
  async compareNow(): Promise<void> {
    if (this.#node) {
      await this.#compare(this.#node);
    }
  }

  forget(): void {
    this.#node = null;
    this.#comparison = Symbol('none');
    this.#blocks = 0;
    this.#isSilent = false;
    this.#cancelTimer();
  }

  async #compare(node: DaemonNode): Promise<void> {
    const comparison = Symbol(node.address);
    this.#comparison = comparison;
    this.#cancelTimer();
    const answer = await this.#blocksBehind(node);
    if (comparison !== this.#comparison) {
      return;
    }
    const blocks = answer ?? this.#blocks; // One that doesn't tell is as far behind as before.
    this.#cancelTimer = startTimer(
      blocks > 0 ? periodMs.whileBehind : periodMs.whileWell,
      () => void this.#compare(node),
    );
    this.#blocks = blocks;
    this.#isSilent = answer === null;
    this.#onCompared();
    if (blocks > 0) {
      AppLogger.w(`${node.address} is ${blocks} blocks behind.`);
      await this.#nodes.pickAgain(node.coin);
    }
  }

  /** Null: the node gave no answer of use. */
  async #blocksBehind(node: DaemonNode): Promise<number | null> {
    try {
      return await this.#nodes.blocksBehind(node);
    } catch (error) {
      AppLogger.w(`${node.address} could not be compared with other nodes: ${error}`);
      return this.#blocks;
    }
  }
}
