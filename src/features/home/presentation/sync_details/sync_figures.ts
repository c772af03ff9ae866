import type { WalletHomeState } from '../wallet_home_state';

/** What the home knows of the wallet's sync. */
export type SyncFigures = Pick<
  WalletHomeState,
  'coin' | 'syncStatus' | 'syncEta' | 'syncBlocksPerSec' | 'syncDisplayProgress' | 'syncElapsed'
>;
