/*
 * Passes a wallet id to the repository's deleteWallet and returns its Result unchanged, with a
 * token under which the locator can know the class.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../../error/result';
import type { OnboardingRepository } from '../onboarding_repository';

export class DeleteWallet {
  readonly #repository: OnboardingRepository;

  constructor(repository: OnboardingRepository) {
    this.#repository = repository;
  }

  call(walletId: string): Promise<Result<void>> {
    return this.#repository.deleteWallet(walletId);
  }
}

export const deleteWalletToken = token<DeleteWallet>('DeleteWallet');
