import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import type { DaemonNode } from '../nodes/daemon_node';
import type { NodeSelectionService } from '../nodes/node_selection_service';
import { AppLogger } from '../utils/logger';

/** Between two comparisons. It is shorter while the node is behind, so that the warning ends in time. */
const periodMs = { whileWell: 300_000, whileBehind: 30_000 };

export type ComparedNodes = Pick<
  NodeSelectionService,
  'blocksBehind' | 'selectAutomaticMode' | 'selectionSource'
>;

/** Compares the node that a synced wallet is at with the others, again and again. */
export class NodeLag {
  readonly #nodes: ComparedNodes;
  readonly #onChange: () => void;
  #node: DaemonNode | null = null;
  /** Only the latest comparison counts. */
  #comparison = Symbol('none');
  #blocks = 0;
  #cancelTimer: Cancel = () => {};

  constructor(nodes: ComparedNodes, onChange: () => void) {
    this.#nodes = nodes;
    this.#onChange = onChange;
  }

  /** How many blocks the node lacks. */
  get blocks(): number {
    return this.#blocks;
  }

  /** Does nothing when it follows the node already. */
  follow(node: DaemonNode): void {
    if (!this.#node) {
      this.#node = node;
      void this.#compare(node);
    }
  }

  /** For somebody who looks at it now. */
  compareNow(): void {
    if (this.#node) {
      void this.#compare(this.#node);
    }
  }

  forget(): void {
    this.#node = null;
    this.#comparison = Symbol('none');
    this.#blocks = 0;
    this.#cancelTimer();
  }

  async #compare(node: DaemonNode): Promise<void> {
    const comparison = Symbol(node.address);
    this.#comparison = comparison;
    this.#cancelTimer();
    const blocks = await this.#blocksBehind(node);
    if (comparison !== this.#comparison) {
      return;
    }
    this.#cancelTimer = startTimer(
      blocks > 0 ? periodMs.whileBehind : periodMs.whileWell,
      () => void this.#compare(node),
    );
    if (blocks !== this.#blocks) {
      this.#blocks = blocks;
      this.#onChange();
    }
    if (blocks > 0 && this.#nodes.selectionSource(node.coin) === 'auto') {
      AppLogger.w(`Node auto-pick: ${node.address} is ${blocks} blocks behind; looking for another one.`);
      await this.#nodes.selectAutomaticMode(node.coin);
    }
  }

  /** A node that doesn't tell is as far behind as before. */
  async #blocksBehind(node: DaemonNode): Promise<number> {
    try {
      return (await this.#nodes.blocksBehind(node)) ?? this.#blocks;
    } catch (error) {
      AppLogger.w(`${node.address} could not be compared with other nodes: ${error}`);
      return this.#blocks;
    }
  }
}
