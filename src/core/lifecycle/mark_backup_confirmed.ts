/*
 * Passes on to the repository that the user has seen a wallet's recovery phrase. A failure arrives
 * in the `Result`, which the caller has to check.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { OnboardingRepository } from './onboarding_repository';

export class MarkBackupConfirmed {
  readonly #repository: OnboardingRepository;

  constructor(repository: OnboardingRepository) {
    this.#repository = repository;
  }

  call(walletId: string): Promise<Result<void>> {
    return this.#repository.markBackupConfirmed(walletId);
  }
}

export const markBackupConfirmedToken = token<MarkBackupConfirmed>('MarkBackupConfirmed');
