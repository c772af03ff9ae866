import { token } from '#/toolkit/locator';
import type { CoinType } from '../coins/coin_type';
import type { Result } from '../error/result';
import type { WalletRecord } from '../registry/wallet_record';
import type { CreateWalletParams } from './add/create_wallet_params';
import type { RestoreWalletParams } from './add/restore_wallet_params';

/** Brings wallets into the app, opens them and removes them. Failures say in a sentence what to do. */
export interface OnboardingRepository {
  /** Gives the new wallet's seed phrase. The wallet is open afterwards; after a failure, the one that was open before. */
  createWallet(params: CreateWalletParams): Promise<Result<string>>;
  restoreWallet(params: RestoreWalletParams): Promise<Result<void>>;
  /** In the order in which they were added. */
  listWallets(coin: CoinType): readonly WalletRecord[];
  /** Opens the wallet in place of the open one. Asked for the open one, it opens that anew when its engine has stopped. */
  switchToWallet(walletId: string): Promise<Result<void>>;
  /** With the last wallet the app's PIN goes too. */
  deleteWallet(walletId: string): Promise<Result<void>>;
  renameWallet(walletId: string, displayName: string): Promise<Result<void>>;
  /** The user has seen the wallet's recovery phrase. */
  markBackupConfirmed(walletId: string): Promise<Result<void>>;
}

export const onboardingRepositoryToken = token<OnboardingRepository>('OnboardingRepository');
