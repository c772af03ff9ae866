import type { NodeHealthCheck } from '../../nodes/node_failover';
import { AppLogger } from '../../utils/logger';
import type { NodeLink } from './node_link';
import type { ScanRemedies } from './stuck_scan';

export const deadAfterPolls = 90;
const firstProbeAfterPolls = 8;
const pollsBetweenProbes = 15;

/** Counts the polls in which the node seems dead, asks it itself now and then, and leaves it when it is. */
export class DeadNodeSuspicion {
  readonly #link: NodeLink;
  readonly #remedies: Pick<ScanRemedies, 'isRecovering' | 'failOver'>;
  readonly #isReachable: NodeHealthCheck;
  #polls = 0;
  #nextProbeAt = 0;
  #isProbing = false;

  constructor(
    link: NodeLink,
    remedies: Pick<ScanRemedies, 'isRecovering' | 'failOver'>,
    isReachable: NodeHealthCheck,
  ) {
    this.#link = link;
    this.#remedies = remedies;
    this.#isReachable = isReachable;
  }

  drop(): void {
    this.#polls = 0;
  }

  /** `reason` says what is odd when that many polls were. Null: only the node itself can prove it, by not answering. */
  async note(reason: string | null): Promise<void> {
    if (this.#polls === 0) {
      this.#nextProbeAt = firstProbeAfterPolls;
    }
    this.#polls += 1;
    if (this.#remedies.isRecovering) {
      return;
    }
    if (reason !== null && this.#polls >= deadAfterPolls) {
      await this.#leave(`${reason} — treating the node as dead and failing over`);
    } else if (this.#polls >= this.#nextProbeAt && !this.#isProbing) {
      void this.#probe();
    }
  }

  async #probe(): Promise<void> {
    const { url } = this.#link;
    this.#isProbing = true;
    const isReachable = await this.#isReachable(url).catch(() => true); // A failed check proves nothing.
    this.#isProbing = false;
    if (isReachable) {
      this.#nextProbeAt = this.#polls + pollsBetweenProbes;
    } else if (this.#polls > 0 && !this.#remedies.isRecovering && url === this.#link.url) {
      await this.#leave(
        `daemon disconnected in long refresh and the node probe confirmed ${url} unreachable — failing over now`,
      );
    }
  }

  async #leave(reason: string): Promise<void> {
    AppLogger.w(`ZanoFfiWallet: ${reason}`);
    this.drop();
    await this.#remedies.failOver();
  }
}
