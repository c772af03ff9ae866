import type { WalletHomeState } from './wallet_home_state';

/** What a handler of the home lends to its helpers. */
export interface HomeScope {
  readonly state: WalletHomeState;
  /** Does nothing once the session has ended: no late answer gets into the home of another wallet. */
  change(changes: Partial<WalletHomeState>): void;
}
