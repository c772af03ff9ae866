/*
 * Gives the wallets of one coin, straight from the repository. The answer comes synchronously and
 * as a plain list, with no `Result` to unwrap.
 */
import { token } from '#/toolkit/locator';
import type { CoinType } from '../coins/coin_type';
import type { WalletRecord } from '../registry/wallet_record';
import type { OnboardingRepository } from './onboarding_repository';

export class ListWallets {
  readonly #repository: OnboardingRepository;

  constructor(repository: OnboardingRepository) {
    this.#repository = repository;
  }

  call(coin: CoinType): readonly WalletRecord[] {
    return this.#repository.listWallets(coin);
  }
}

export const listWalletsToken = token<ListWallets>('ListWallets');
