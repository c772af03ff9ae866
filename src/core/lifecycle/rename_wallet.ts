/*
 * Passes a wallet id and a new display name, bundled in one params value, to the repository and
 * returns its Result unchanged. Nothing is checked or trimmed here, so an empty name reaches the
 * repository as it is.
 */
import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';
import type { Result } from '../error/result';
import type { OnboardingRepository } from './onboarding_repository';

export class RenameWalletParams extends Value<{
  readonly walletId: string;
  readonly displayName: string;
}> {}

export class RenameWallet {
  readonly #repository: OnboardingRepository;

  constructor(repository: OnboardingRepository) {
    this.#repository = repository;
  }

  call({ walletId, displayName }: RenameWalletParams): Promise<Result<void>> {
    return this.#repository.renameWallet(walletId, displayName);
  }
}

export const renameWalletToken = token<RenameWallet>('RenameWallet');
