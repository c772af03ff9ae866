import type { Database, DatabaseLoss, Databases } from '#/platform/databases/databases';
import { upgradeSchema } from './schema';

interface LateDatabaseParts {
  readonly databases: Databases;
  readonly path: Promise<string>;
  readonly onLoss: (loss: DatabaseLoss) => void;
  /** Called before it begins empty, whatever the reason. */
  readonly onNew: () => Promise<void>;
}

/** One file with the app's tables, which is opened, and begun where there is none, at its first use. */
export class LateDatabase {
  readonly #parts: LateDatabaseParts;
  #database: Promise<Database> | null = null;
  #search: Promise<boolean> | null = null;

  constructor(parts: LateDatabaseParts) {
    this.#parts = parts;
  }

  /** All callers share one opening, and its failure. */
  open(): Promise<Database> {
    this.#database ??= this.#open();
    return this.#database;
  }

  /** Null where there is no file. One that can't be read, or not even looked for, is an error as in `open`. */
  async openExisting(): Promise<Database | null> {
    if (!this.#database) {
      this.#search = this.#exists();
      if (!(await this.#search)) {
        return null;
      }
    }
    return this.open();
  }

  async close(): Promise<void> {
    // Those who asked for the database have got the errors.
    await this.#search?.catch(() => null);
    const database = await this.#database?.catch(() => null);
    await database?.close();
  }

  async #exists(): Promise<boolean> {
    return this.#parts.databases.exists(await this.#parts.path);
  }

  async #open(): Promise<Database> {
    const { databases, onLoss, onNew, path } = this.#parts;
    const database = await databases.open(await path);
    if (database.loss) {
      onLoss(database.loss);
    }
    try {
      await database.transaction((transaction) => upgradeSchema(transaction, onNew));
    } catch (error) {
      await database.close();
      throw error;
    }
    return database;
  }
}
