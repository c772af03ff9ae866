import type { Database, DatabaseLoss, Databases } from '#/platform/databases/databases';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { noteLostStore } from '../storage/note_lost_store';
import { LateDatabase } from './late_database';
import { walletTables } from './schema';

/** The loaded profile's database: what the app has learned about that profile's wallets. */
export class AppDatabase implements ProfileBound {
  readonly #databases: Databases;
  readonly #path: () => Promise<string>;
  readonly #onLoss: (loss: DatabaseLoss) => void;
  readonly #preferences: () => AppPreferences | null;
  /** Chosen at the first call: whoever waits for something in between still gets the profile that was loaded then. */
  #file: LateDatabase | null = null;

  /**
   * `onLoss` hears that it begins empty although there was something in it. `preferences` are those of the profile that is
   * loaded at the call, whatever comes after it.
   */
  constructor(
    databases: Databases,
    path: () => Promise<string>,
    onLoss: (loss: DatabaseLoss) => void = () => {},
    preferences: () => AppPreferences | null = () => null,
  ) {
    this.#databases = databases;
    this.#path = path;
    this.#onLoss = onLoss;
    this.#preferences = preferences;
  }

  /** Opens it on the first call. When that fails, it fails for all callers until `close`. */
  database(): Promise<Database> {
    return this.#loaded().open();
  }

  /** The next use opens it again. */
  async close(): Promise<void> {
    const file = this.#file;
    this.#file = null;
    await file?.close();
  }

  /** The next use opens the database of the profile that is loaded then. */
  resetForProfile(): Promise<void> {
    return this.close();
  }

  /** Begins no database for it: where there is none, nothing has to go. */
  async deleteWalletRows(walletId: string): Promise<void> {
    const database = await this.#loaded().openExisting();
    await database?.batch(
      walletTables.map((table) => ({ sql: `DELETE FROM ${table} WHERE wallet_id = ?`, values: [walletId] })),
    );
  }

  #loaded(): LateDatabase {
    this.#file ??= this.#newFile();
    return this.#file;
  }

  #newFile(): LateDatabase {
    const preferences = this.#preferences();
    return new LateDatabase({
      databases: this.#databases,
      path: this.#path(),
      onLoss: this.#onLoss,
      onNew: async () => {
        if (preferences) {
          await noteLostStore(preferences, 'database');
        }
      },
    });
  }
}

export const appDatabaseToken = boundServiceToken<AppDatabase>('AppDatabase');
