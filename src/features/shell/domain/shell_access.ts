import { FeatureFlags } from '#/config/feature_flags';
import type { CoinType } from '#/core/coins/coin_type';

export const Branch = { home: 0, network: 1, browser: 2 } as const;

const everywhere: ReadonlySet<number> = new Set(Object.values(Branch));
const networkOnly: ReadonlySet<number> = new Set([Branch.network]);

/** Which of the app's main places make sense for the open wallet. */
export class ShellAccess {
  /** There is a wallet, or there will be in a moment. */
  readonly #hasWallet: boolean;
  readonly showsBrowser: boolean;

  constructor(openCoin: CoinType | null, isSwitching: boolean) {
    this.#hasWallet = isSwitching || openCoin !== null;
    this.showsBrowser = !isSwitching && openCoin !== null && FeatureFlags.dAppBrowserFor(openCoin);
  }

  get enabledBranches(): ReadonlySet<number> {
    return this.#hasWallet ? everywhere : networkOnly;
  }

  /** Where to go from a branch that makes no sense any more; null to stay. */
  rescueFrom(branch: number): number | null {
    if (!this.#hasWallet) {
      return branch === Branch.network ? null : Branch.network;
    }
    return branch === Branch.browser && !this.showsBrowser ? Branch.home : null;
  }
}
