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

/** Is told of each wallet that was created or restored, while its phrase is still at hand. */
export interface SeedCaptureHook {
  onWalletReady(ready: ReadyWallet): Promise<void>;
}

export const seedCaptureHookToken = token<SeedCaptureHook>('SeedCaptureHook');
