/*
 * Keeps a UtxoState in an SQLite database whose path is derived from the wallet's, as one row of
 * JSON for each member of the state's JSON form. An instance comes from open, which sees to the
 * table first. Reading fills a map with the text of each row, and writing compares with that map
 * and stores what differs. Without a read before it, the first write stores every part.
 */
import type { Database, Databases } from '#/platform/databases/databases';
import { AppLogger } from '../../utils/logger';
import { parseJson } from '../../utils/parse_json';
import { writeJson } from '../../utils/write_json';
import type { UtxoState } from '../utxo/utxo_state';
import { utxoStateFromJson, utxoStateToJson } from '../utxo/utxo_state_json';
import type { UtxoStateStore } from '../utxo/utxo_state_store';

export function bdkDbPathFor(walletPath: string): string {
  return `${walletPath}.bdk.sqlite`;
}

/** What a Bitcoin wallet has learnt of the chain, a row for each part of it. It holds no secret. */
export class BitcoinDatabase implements UtxoStateStore {
  readonly #database: Database;
  /** By part: what lies there, so that only what changed is written. */
  readonly #stored = new Map<string, string>();

  private constructor(database: Database) {
    this.#database = database;
  }

  static async open(databases: Databases, walletPath: string): Promise<BitcoinDatabase> {
    const path = bdkDbPathFor(walletPath);
    let database = await databases.open(path);
    if (database.loss === 'damaged') {
      // All of it can be learnt again, so the damaged file needn't be kept.
      await database.close();
      // Comes after the close, so that no handle is left on the file that goes.
      await databases.delete(path);
      database = await databases.open(path);
    }
    try {
      await database.execute(
        'CREATE TABLE IF NOT EXISTS state (part TEXT PRIMARY KEY, content TEXT NOT NULL)',
      );
    } catch (error) {
      // The caller gets no instance when this fails, so nobody else could close the database.
      await database.close();
      throw error;
    }
    return new BitcoinDatabase(database);
  }

  async read(): Promise<UtxoState | null> {
    try {
      const rows = await this.#database.query('SELECT part, content FROM state');
      for (const { part, content } of rows) {
        // Noted before anything is parsed. Even if the content proves unreadable, the map tells
        // what lies in the rows, and a later write replaces what differs.
        this.#stored.set(String(part), String(content));
      }
      const members = [...this.#stored].map(([part, content]) => [part, parseJson(content)]);
      // A new database has no rows, which gives null and not an empty state.
      return members.length === 0 ? null : utxoStateFromJson(Object.fromEntries(members), 'Bitcoin');
    } catch (error) {
      AppLogger.w(`Bitcoin state unreadable, starting afresh: ${error}`);
      return null;
    }
  }

  async write(state: UtxoState): Promise<void> {
    const parts = Object.entries(utxoStateToJson(state)).map(
      ([part, value]) => [part, writeJson(value)] as const,
    );
    const changed = parts.filter(([part, content]) => this.#stored.get(part) !== content);
    if (changed.length === 0) {
      return;
    }
    // The parts that changed go in one batch; a part that is there already is replaced by its key.
    await this.#database.batch(
      changed.map((values) => ({
        sql: 'INSERT OR REPLACE INTO state (part, content) VALUES (?, ?)',
        values,
      })),
    );
    // Only once the batch has succeeded. Were the map updated first, a failed batch would leave
    // parts that later writes take for stored and skip.
    for (const [part, content] of changed) {
      this.#stored.set(part, content);
    }
  }

  close(): Promise<void> {
    return this.#database.close();
  }
}
