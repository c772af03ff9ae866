import { token } from '#/toolkit/locator';
import type { AssetBalance } from '../assets/asset_balance';
import type { AssetRegistry } from '../assets/asset_registry';
import { WalletClosedException } from '../error/exceptions';
import { WalletFailure } from '../error/failures';
import { attempt, type Result } from '../error/result';
import type { WalletBase } from '../wallet/lifecycle_wallet';

/** Reads the balances of the wallet that was open when this was made, by asset id. */
export class GetBalances {
  readonly #wallet: Pick<WalletBase, 'getBalances' | 'isClosed'>;
  readonly #registry: Pick<AssetRegistry, 'learn'>;

  constructor(wallet: Pick<WalletBase, 'getBalances' | 'isClosed'>, registry: Pick<AssetRegistry, 'learn'>) {
    this.#wallet = wallet;
    this.#registry = registry;
  }

  call(): Promise<Result<ReadonlyMap<string, AssetBalance>>> {
    return attempt(
      () => this.#read(),
      (error) => new WalletFailure(`Failed to load balances: ${error}`),
    );
  }

  async #read(): Promise<ReadonlyMap<string, AssetBalance>> {
    const balances = await this.#wallet.getBalances();
    // The registry may be that of another profile by now.
    if (this.#wallet.isClosed) {
      throw new WalletClosedException('The wallet is not open any more');
    }
    this.#registry.learn([...balances.values()].map(({ asset }) => asset));
    return balances;
  }
}

export const getBalancesToken = token<GetBalances>('GetBalances');
