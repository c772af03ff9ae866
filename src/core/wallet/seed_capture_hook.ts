import { token } from '#/toolkit/locator';
import type { CoinType } from '../coins/coin_type';
import type { LifecycleWallet } from './lifecycle_wallet';

export interface ReadyWallet {
  readonly coin: CoinType;
  /** As the user entered it or the wallet made it. */
  readonly seedPhrase: string;
  readonly restoreHeight: number | null;
  /** Empty for none. */
  readonly passphrase: string;
  readonly wallet: LifecycleWallet;
  readonly walletId: string;
}

/** What the backup has to hear of wallets at once. */
export interface SeedCaptureHook {
  /** It was created or restored, and its phrase is still at hand. */
  onWalletReady(ready: ReadyWallet): Promise<void>;
  /** It has just left the list. */
  onWalletDeleted(walletId: string): Promise<void>;
}

export const seedCaptureHookToken = token<SeedCaptureHook>('SeedCaptureHook');
