/*
 * Passes a request to create a wallet on to the onboarding repository and gives back its result
 * unchanged. `createWalletToken` is the key under which the locator provides it.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../../error/result';
import type { OnboardingRepository } from '../onboarding_repository';
import type { CreateWalletParams } from './create_wallet_params';

export class CreateWallet {
  readonly #repository: OnboardingRepository;

  constructor(repository: OnboardingRepository) {
    this.#repository = repository;
  }

  call(params: CreateWalletParams): Promise<Result<string>> {
    return this.#repository.createWallet(params);
  }
}

export const createWalletToken = token<CreateWallet>('CreateWallet');
