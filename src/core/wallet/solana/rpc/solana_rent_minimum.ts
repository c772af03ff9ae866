import { integerOf } from './solana_answers';
import type { SolanaCall } from './solana_rpc';

/** The least that an account must hold. The network changes it at times, so a node is asked, once for each wallet. */
export class SolanaRentMinimum {
  #known: bigint | null = null;

  /** Null until somebody needed it. */
  get known(): bigint | null {
    return this.#known;
  }

  /** What to ask the node before `read`: nothing once it is known. */
  get calls(): readonly SolanaCall[] {
    return this.#known === null ? [['getMinimumBalanceForRentExemption', [0]]] : [];
  }

  /** Takes the answers to `calls`. */
  read([answer]: readonly unknown[]): bigint {
    this.#known ??= integerOf(answer);
    return this.#known;
  }
}
