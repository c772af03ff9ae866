import type { Result } from '#/core/error/result';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { token } from '#/toolkit/locator';

export interface CachedTransferRepository {
  /** As a page of the open wallet's history last showed it. Null when none did. */
  getCachedTransfer(txId: string): Promise<Result<WalletTransfer | null>>;
}

export const cachedTransferRepositoryToken = token<CachedTransferRepository>('CachedTransferRepository');
