import type { Database, DatabaseLoss, Databases } from '#/platform/databases/databases';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { upgradeSchema, walletTables } from './schema';

/** The loaded profile's database: what the app has learned about that profile's wallets. */
export class AppDatabase implements ProfileBound {
  readonly #databases: Databases;
  readonly #path: () => Promise<string>;
  readonly #onLoss: (loss: DatabaseLoss) => void;
  #database: Promise<Database> | null = null;

  /** `onLoss` hears that it begins empty although there was something in it. */
  constructor(
    databases: Databases,
    path: () => Promise<string>,
    onLoss: (loss: DatabaseLoss) => void = () => {},
  ) {
    this.#databases = databases;
    this.#path = path;
    this.#onLoss = onLoss;
  }

  /** Opens it on the first call. When that fails, it fails for all callers until `close`. */
  database(): Promise<Database> {
    this.#database ??= this.#open();
    return this.#database;
  }

  /** The next use opens it again. */
  async close(): Promise<void> {
    const opening = this.#database;
    this.#database = null;
    // Those who asked for the database have got the error.
    const database = await opening?.catch(() => null);
    await database?.close();
  }

  /** The next use opens the database of the profile that is loaded then. */
  resetForProfile(): Promise<void> {
    return this.close();
  }

  async deleteWalletRows(walletId: string): Promise<void> {
    const database = await this.database();
    await database.batch(
      walletTables.map((table) => ({ sql: `DELETE FROM ${table} WHERE wallet_id = ?`, values: [walletId] })),
    );
  }

  async #open(): Promise<Database> {
    const database = await this.#databases.open(await this.#path());
    if (database.loss) {
      this.#onLoss(database.loss);
    }
    try {
      await database.transaction(upgradeSchema);
    } catch (error) {
      await database.close();
      throw error;
    }
    return database;
  }
}

export const appDatabaseToken = boundServiceToken<AppDatabase>('AppDatabase');
