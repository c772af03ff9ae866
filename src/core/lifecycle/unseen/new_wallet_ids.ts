import { AppConstants } from '#/config/app_constants';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import type { CoinType } from '../../coins/coin_type';
import type { SecureStorage } from '../../storage/secure_storage';
import { walletsWithFile } from '../../wallet_files/wallet_traces';

interface NewWalletIdsParts {
  readonly files: FileSystem;
  readonly storage: Pick<SecureStorage, 'storedWallets'>;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/** Ids for wallets that are made one after the other, in whichever profile. */
export class NewWalletIds {
  readonly #parts: NewWalletIdsParts;
  #lastNumber = 0;

  constructor(parts: NewWalletIdsParts) {
    this.#parts = parts;
  }

  /** Gives ids that no wallet of any profile has, nor anything that was left of one. */
  async source(): Promise<(coin: CoinType) => string> {
    const { clock, files, storage } = this.#parts;
    const { withFilePath, withPassword } = await storage.storedWallets();
    const taken = new Set([...withFilePath, ...withPassword, ...(await walletsWithFile(files))]);
    return (coin) => {
      let number = Math.max(clock.now(), this.#lastNumber + 1);
      while (taken.has(AppConstants.walletIdFor(coin, number))) {
        number += 1;
      }
      this.#lastNumber = number;
      return AppConstants.walletIdFor(coin, number);
    };
  }
}
