import type { FileSystem } from '#/platform/files/file_system';
import { CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileVault } from '../profile/profile_vault';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { defaultWalletFilePath } from './default_wallet_file_path';
import { deleteWalletFiles } from './delete_wallet_files';
import { duressUpgradeKey } from './duress_upgrade_key';

const oldWalletId = 'decoy';

const oldSecureKeys = [
  'pin_hash_decoy',
  'wallet_password_decoy',
  'wallet_coin_decoy',
  'wallet_file_decoy',
  'wallet_biometric_decoy',
  'distress_linked_decoy',
  'distress_linked_primary',
  ...CoinType.values.map((coin) => `distress_linked_primary_${coin.name}`),
];

interface DuressUpgradeParts {
  readonly preferences: AppPreferences;
  readonly storage: SecureStorage;
  readonly vault: ProfileVault;
  readonly files: FileSystem;
  /** Each removes what one part of the app keeps for a wallet. */
  readonly purges: ReadonlyArray<(walletId: string) => Promise<void>>;
}

/** Removes the one decoy wallet from the time before there were profiles. Runs in the real profile. */
export class DuressUpgrade {
  readonly #parts: DuressUpgradeParts;

  constructor(parts: DuressUpgradeParts) {
    this.#parts = parts;
  }

  get isDone(): boolean {
    return this.#parts.preferences.getBool(duressUpgradeKey) === true;
  }

  /** Answers whether it is done. If not, the next start of the app runs all of it again. */
  async run(): Promise<boolean> {
    if (this.isDone) {
      return true;
    }
    try {
      await this.#removeOldDecoy();
      await this.#parts.preferences.setBool(duressUpgradeKey, true);
      AppLogger.i('Security: one-time upgrade finished.');
      return true;
    } catch (error) {
      AppLogger.w(
        `Security: one-time upgrade did not finish (${errorType(error)}); it runs again at the next launch.`,
      );
      return false;
    }
  }

  async #removeOldDecoy(): Promise<void> {
    const { storage, vault, files, purges } = this.#parts;
    // At once: the first start waits for it, and mostly there is nothing to remove.
    await Promise.all([
      ...oldSecureKeys.map((key) => storage.delete(key)),
      deleteWalletFiles(files, defaultWalletFilePath(files, oldWalletId)),
      ...purges.map((purge) => purge(oldWalletId)),
    ]);
    if (await storage.hasPin('primary')) {
      await vault.ensureDummySlots();
    }
  }
}
