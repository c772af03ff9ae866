import { FeatureFlags } from '#/config/feature_flags';
import type { CoinType } from '#/core/coins/coin_type';

export const Branch = { home: 0, network: 1, browser: 2 } as const;

const everywhere: ReadonlySet<number> = new Set(Object.values(Branch));
const untilOpen: ReadonlySet<number> = new Set([Branch.home, Branch.network]);
const networkOnly: ReadonlySet<number> = new Set([Branch.network]);

/** Which of the app's main places make sense for the open wallet, or the one that opens in its place. */
export class ShellAccess {
  readonly #coin: CoinType | null;
  readonly #isSwitching: boolean;

  constructor(openCoin: CoinType | null, nextCoin: CoinType | null) {
    this.#coin = nextCoin ?? openCoin;
    this.#isSwitching = nextCoin !== null;
  }

  /** From the start, so that the other places stay where they are when the wallet is open. */
  get showsBrowser(): boolean {
    return this.#coin !== null && FeatureFlags.dAppBrowserFor(this.#coin);
  }

  get enabledBranches(): ReadonlySet<number> {
    if (this.#coin === null) {
      return networkOnly;
    }
    return this.#isSwitching ? untilOpen : everywhere;
  }

  /** Where to go from a branch that makes no sense any more; null to stay. */
  rescueFrom(branch: number): number | null {
    if (this.#coin === null) {
      return branch === Branch.network ? null : Branch.network;
    }
    return branch === Branch.browser && (this.#isSwitching || !this.showsBrowser) ? Branch.home : null;
  }
}
