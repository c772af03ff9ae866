import type { AppDatabase } from '../database/app_database';
import { type AppPreferences, storedKeys } from '../preferences/stored_keys';
import { AppLogger } from '../utils/logger';

type Purge = (walletId: string) => Promise<void>;

/** Removes what the app stored about a wallet that is being deleted. */
export class WalletDataPurger {
  readonly #preferences: AppPreferences;
  readonly #database: AppDatabase;
  readonly #extraPurges: readonly Purge[];

  constructor(preferences: AppPreferences, database: AppDatabase, extraPurges: readonly Purge[] = []) {
    this.#preferences = preferences;
    this.#database = database;
    this.#extraPurges = extraPurges;
  }

  /** Never fails: what can't be removed is logged and left. */
  async purge(walletId: string): Promise<void> {
    // All begin at once: after a wait the preferences may be those of another profile.
    await Promise.all(
      storedKeys.wallet
        .map((prefix) => `${prefix}${walletId}` as const)
        .map((key) => attempt(`could not clear "${key}"`, () => this.#preferences.remove(key))),
    );
    await attempt(`could not clear db rows for "${walletId}"`, () =>
      this.#database.deleteWalletRows(walletId),
    );
    for (const purge of this.#extraPurges) {
      await attempt(`an extra purge failed for "${walletId}"`, () => purge(walletId));
    }
    AppLogger.i(`WalletDataPurger: cleared local data for "${walletId}".`);
  }
}

async function attempt(problem: string, step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    AppLogger.w(`WalletDataPurger: ${problem} (${error})`);
  }
}
