/*
 * Passes a request to restore a wallet on to the onboarding repository. The result tells success
 * or failure and carries no value. `restoreWalletToken` is its key in the locator.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../../error/result';
import type { OnboardingRepository } from '../onboarding_repository';
import type { RestoreWalletParams } from './restore_wallet_params';

export class RestoreWallet {
  readonly #repository: OnboardingRepository;

  constructor(repository: OnboardingRepository) {
    this.#repository = repository;
  }

  call(params: RestoreWalletParams): Promise<Result<void>> {
    return this.#repository.restoreWallet(params);
  }
}

export const restoreWalletToken = token<RestoreWallet>('RestoreWallet');
