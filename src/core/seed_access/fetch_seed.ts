/*
 * Hands a wallet's id to the repository and returns its result unchanged. Only the id is taken
 * from the params; the PIN and the biometric flag are for `ReauthenticateForSeed`.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { ViewSeedParams } from './view_seed_params';
import type { ViewSeedRepository } from './view_seed_repository';
import type { WalletSecrets } from './wallet_secrets';

export class FetchSeed {
  readonly #repository: ViewSeedRepository;

  constructor(repository: ViewSeedRepository) {
    this.#repository = repository;
  }

  call({ walletId }: ViewSeedParams): Promise<Result<WalletSecrets>> {
    return this.#repository.fetchSeed(walletId);
  }
}

export const fetchSeedToken = token<FetchSeed>('FetchSeed');
