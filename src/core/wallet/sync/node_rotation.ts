import { engineNodeAddress } from '../../nodes/engine_node_address';
import type { NodeFailover } from '../../nodes/node_failover';

/** Leads a wallet from one failing node to the next, and to none twice before all had their turn. */
export class NodeRotation {
  readonly #failover: NodeFailover;
  readonly #tried = new Set<string>();

  constructor(failover: NodeFailover) {
    this.#failover = failover;
  }

  /** The URL of another node. Null: there is none left, and all may be tried again. */
  async leave(url: string): Promise<string | null> {
    const left = engineNodeAddress(url);
    this.#tried.add(left);
    const next = await this.#failover(url, new Set(this.#tried));
    if (next !== null && engineNodeAddress(next) !== left) {
      return next;
    }
    this.forget();
    return null;
  }

  /** The wallet gets on, so a node that it left may be fit again. */
  forget(): void {
    this.#tried.clear();
  }
}
