/*
 * Gives one page numbered handles for the databases and transactions it opens, and turns each call
 * with a number into one on the SharedDatabase or OpenTransaction behind it. Numbers that are
 * unknown or were closed are refused with 'Closed'. When the session ends, everything still in the
 * two maps is rolled back and closed.
 */
import { DatabaseError } from '#/platform/databases/databases';
import type { DatabasesHost } from '#/platform/databases/databases_host';
import type { PageSession } from '../../services/host_service';
import type { OpenTransaction, SharedDatabase, SharedDatabases, SqlRunner } from './shared_databases';

/** Tells databases that are gone from new ones. */
interface DatabaseNames {
  /** Answers whether it was there before. */
  add(path: string): Promise<boolean>;
  remove(path: string): Promise<void>;
}

/** What one page has open. It all ends with the page, and an unfinished transaction leaves no trace. */
export function openPageDatabases(
  databases: SharedDatabases,
  resolvePath: (path: string) => string,
  session: Pick<PageSession, 'onEnd'>,
  known: DatabaseNames = { add: async () => false, remove: async () => {} },
): DatabasesHost {
  const opened = new Map<number, SharedDatabase>();
  const transactions = new Map<number, OpenTransaction>();
  // Counts for both maps, so a number never means a database and a transaction at once. If open
  // answers 1 and begin(1) answers 2, a query with 2 runs inside the transaction, and one with 1
  // waits until it has ended.
  let lastNumber = 0;
  let ended = false;

  session.onEnd(async () => {
    ended = true;
    try {
      // Transactions go first: each keeps its file's turn, and a close waiting for that turn would
      // never finish. The finally closes the databases even when a rollback fails.
      await Promise.all([...transactions.values()].map((transaction) => transaction.end(false)));
    } finally {
      await Promise.all([...opened.values()].map((database) => database.close()));
    }
  });
  const runner = (number: number): SqlRunner => transactions.get(number) ?? held(opened, number);
  // An open or begin still under way when the page ends is in neither map yet, so the end handler
  // misses it and it has to be released here.
  const refuseWhenEnded = async (release: () => Promise<void>) => {
    if (ended) {
      await release();
      throw closed();
    }
  };

  return {
    async open(path) {
      const database = databases.at(resolvePath(path));
      const { isNew, loss } = await database.open();
      // The path is added even when the file was there, so that its absence can be noticed next
      // time. Known before and yet new means missing.
      const isMissing = (await known.add(path)) && isNew;
      await refuseWhenEnded(() => database.close());
      lastNumber += 1;
      opened.set(lastNumber, database);
      return { number: lastNumber, loss: loss ?? (isMissing ? 'missing' : null) };
    },
    exists: async (path) => databases.at(resolvePath(path)).exists(),
    query: async (number, sql, values) => runner(number).query(sql, values),
    execute: async (number, sql, values) => runner(number).execute(sql, values),
    batch: async (number, statements) => held(opened, number).batch(statements),
    async begin(number) {
      const transaction = await held(opened, number).begin();
      await refuseWhenEnded(() => transaction.end(false));
      lastNumber += 1;
      transactions.set(lastNumber, transaction);
      return lastNumber;
    },
    async end(number, commit) {
      const transaction = held(transactions, number);
      // Taken out before the wait, so a second end is refused and the end of the page doesn't end
      // it again.
      transactions.delete(number);
      await transaction.end(commit);
    },
    async close(number) {
      const database = held(opened, number);
      opened.delete(number);
      await database.close();
    },
    async delete(path) {
      // Throws while anybody has the database open, and then the path stays known.
      await databases.at(resolvePath(path)).remove();
      await known.remove(path);
    },
  };
}

function held<T>(all: ReadonlyMap<number, T>, number: number): T {
  const found = all.get(number);
  if (!found) {
    throw closed();
  }
  return found;
}

function closed(): DatabaseError {
  return new DatabaseError('Closed', 'The database or transaction is closed.');
}
