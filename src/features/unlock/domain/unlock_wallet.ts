/*
 * Picks the way to unlock from the params and returns the repository's result unchanged.
 */
import type { Result } from '#/core/error/result';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { token } from '#/toolkit/locator';
import type { UnlockParams } from './unlock_params';
import type { UnlockRepository } from './unlock_repository';

export class UnlockWallet {
  readonly #repository: UnlockRepository;

  constructor(repository: UnlockRepository) {
    this.#repository = repository;
  }

  call({ pin, useBiometrics, walletId }: UnlockParams): Promise<Result<WalletBase>> {
    // Comes first, so a PIN given along with it is ignored.
    if (useBiometrics) {
      return this.#repository.unlockWithBiometrics();
    }
    // Only null means that there is no PIN; an empty one is still checked as a PIN.
    return pin === null
      ? this.#repository.unlockWithPassword('', walletId)
      : this.#repository.unlockWithPin(pin);
  }
}

export const unlockWalletToken = token<UnlockWallet>('UnlockWallet');
