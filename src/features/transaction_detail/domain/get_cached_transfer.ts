/*
 * Hands a transaction id to the repository and its answer back unchanged: the transfer, null when
 * no cached one is known, or a failed `Result` when the read went wrong.
 */
import type { Result } from '#/core/error/result';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { token } from '#/toolkit/locator';
import type { CachedTransferRepository } from './cached_transfer_repository';

export class GetCachedTransfer {
  readonly #repository: CachedTransferRepository;

  constructor(repository: CachedTransferRepository) {
    this.#repository = repository;
  }

  call(txId: string): Promise<Result<WalletTransfer | null>> {
    return this.#repository.getCachedTransfer(txId);
  }
}

export const getCachedTransferToken = token<GetCachedTransfer>('GetCachedTransfer');
