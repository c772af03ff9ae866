/*
 * Runs one set of tests against both the real service, reached through a local host, and the fake
 * in memory, so that the two agree on values, transactions, errors and refusals. The tests after
 * that set need the host: they connect again, restart it or change files in its data folder to see
 * what survives. A host is started before each test and stopped after it, and `connect` makes a
 * further client of it.
 */
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { type Database, DatabaseError, type Databases, type SqlValue } from '#/platform/databases/databases';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { HostDatabases } from '#/platform/databases/host_databases';
import type { HostServiceTable } from '../services/host_service';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { createDatabasesService } from './databases_service';

const path = '/databases/app.db';

let host: LocalHost;
beforeEach(async () => {
  host = await startLocalHost();
});
afterEach(() => host.stop());

const connect = async () => new HostDatabases((await host.connect()).services.databases);

const places: ReadonlyArray<[name: string, open: () => Promise<Databases>]> = [
  ['in the host', connect],
  ['in memory', async () => new FakeDatabases()],
];

describe.each(places)('databases %s', (_, openPlace) => {
  let databases: Databases;
  let database: Database;
  beforeEach(async () => {
    databases = await openPlace();
    database = await databases.open(path);
    await database.execute('CREATE TABLE parent (id INTEGER PRIMARY KEY)');
    await database.execute(
      'CREATE TABLE t (id INTEGER PRIMARY KEY, value, parent INTEGER REFERENCES parent (id))',
    );
  });

  test('keep every kind of value as it is', async () => {
    // Includes the edges: 2^53 is the first whole number beyond `MAX_SAFE_INTEGER`, and -(2^63)
    // the smallest that SQLite's 64-bit integers hold. An empty string and empty bytes must not
    // turn into null.
    const values: SqlValue[] = [
      null,
      0,
      -1.5,
      Number.MAX_SAFE_INTEGER,
      2n ** 53n,
      -(2n ** 63n),
      'Straße 🦆\n"\'',
      '',
      new Uint8Array([0, 255, 0]),
      new Uint8Array(),
    ];
    await database.batch(
      values.map((value) => ({ sql: 'INSERT INTO t (value) VALUES (?)', values: [value] })),
    );
    const rows = await database.query('SELECT value FROM t ORDER BY id');
    expect(rows.map(({ value }) => (value instanceof Uint8Array ? new Uint8Array(value) : value))).toEqual(
      values,
    );
    // One more than the largest 64-bit integer, 2^63 - 1, so it must be refused instead of being
    // rounded or wrapped.
    await expect(database.execute('INSERT INTO t (value) VALUES (?)', [2n ** 63n])).rejects.toMatchObject({
      code: 'OutOfRange',
    });
  });

  test('count the rows that a statement changed', async () => {
    await database.batch([1, 2, 3].map((id) => ({ sql: 'INSERT INTO t (id) VALUES (?)', values: [id] })));
    expect(await database.execute('DELETE FROM t WHERE id > ?', [1])).toBe(2);
    // SQLite's own count stays at that of the last insert, update or delete, so the 2 from above
    // must not show up here.
    expect(await database.execute('CREATE TABLE other (id)')).toBe(0);
    expect(await database.execute('DELETE FROM t WHERE id > ?', [1])).toBe(0);
  });

  test('change the schema and its version together or not at all', async () => {
    const upgrade = (broken: boolean) =>
      database.transaction(async (transaction) => {
        await transaction.execute('ALTER TABLE t RENAME TO t_old');
        await transaction.setUserVersion(5);
        if (broken) {
          // Thrown after both changes were made, so there is something to undo.
          throw new RangeError('no');
        }
        return transaction.getUserVersion();
      });
    await expect(upgrade(true)).rejects.toThrow(RangeError);
    expect(await database.getUserVersion()).toBe(0);
    expect(await database.query('SELECT * FROM t')).toEqual([]);
    expect(await upgrade(false)).toBe(5);
    expect(await database.getUserVersion()).toBe(5);
    await expect(database.query('SELECT * FROM t')).rejects.toThrow('no such table: t');
  });

  test('undo a batch of which one statement fails', async () => {
    // The first statement is fine alone. The second refers to parent 7, which doesn't exist, and
    // must take the first one's row with it.
    const failing = database.batch([
      { sql: 'INSERT INTO t (value) VALUES (?)', values: ['secret-1'] },
      { sql: 'INSERT INTO t (value, parent) VALUES (?, 7)', values: ['secret-2'] },
    ]);
    const error = await failing.catch((reason) => reason);
    expect(error).toBeInstanceOf(DatabaseError);
    expect(error.code).toBe('Constraint');
    expect(await database.query('SELECT * FROM t')).toEqual([]);
  });

  test('let others wait while a transaction runs', async () => {
    const other = await databases.open(path);
    const seen: unknown[] = [];
    let release = () => {};
    const released = new Promise<void>((resolve) => {
      release = resolve;
    });
    const transaction = database.transaction(async (own) => {
      await own.execute('INSERT INTO t (value) VALUES (1)');
      // Holds the transaction open with one row inserted until `release` is called below, after
      // the reads and a second transaction have been asked for.
      await released;
      await own.execute('INSERT INTO t (value) VALUES (2)');
      seen.push('committed');
    });
    const reads = [other, database].map(async (reader) => {
      const [row] = await reader.query('SELECT count(*) AS rows FROM t');
      seen.push(row?.rows);
    });
    const second = other.transaction((own) => own.execute('DELETE FROM t'));
    release();
    await Promise.all([transaction, ...reads]);
    // A read that slipped in would have counted 1 or come before 'committed', and one overtaken by
    // the delete would have counted 0.
    expect(seen).toEqual(['committed', 2, 2]);
    expect(await second).toBe(2);
  });

  test('keep their content when closed, until they are deleted', async () => {
    await database.execute('INSERT INTO t (value) VALUES (1)');
    await expect(databases.delete(path)).rejects.toMatchObject({ code: 'Open' });
    await database.close();
    await expect(database.query('SELECT 1')).rejects.toMatchObject({ code: 'Closed' });
    database = await databases.open(path);
    expect(await database.query('SELECT value FROM t')).toEqual([{ value: 1 }]);
    await database.close();
    expect(await databases.exists(path)).toBe(true);
    await databases.delete(path);
    expect(await databases.exists(path)).toBe(false);
    // The path is the same but the database is new, so the table is gone.
    database = await databases.open(path);
    await expect(database.query('SELECT value FROM t')).rejects.toThrow(DatabaseError);
  });

  // Semicolons inside a string or a comment don't separate statements, but the one between them in
  // the second case does. A comment in front must not hide a command from the check.
  test.each([
    ['DELETE FROM t; DELETE FROM parent', 'SeveralStatements'],
    ["INSERT INTO t (value) VALUES (';--'); /* ; */ DROP TABLE t", 'SeveralStatements'],
    ["ATTACH DATABASE '/tmp/other.db' AS other", 'OutsideDatabase'],
    ["/* */ VACUUM INTO '/tmp/copy.db'", 'OutsideDatabase'],
    ['BEGIN', 'Transaction'],
  ])('refuse %s', async (sql, code) => {
    await expect(database.execute(sql)).rejects.toMatchObject({ code });
  });

  test('take a statement that only looks like several', async () => {
    // The doubled quote continues the string, so the semicolon after it is still text; the last
    // one lies in a comment.
    await database.execute("INSERT INTO t (value) VALUES ('a; b''; c'); -- done; really");
    await database.execute(
      'CREATE TRIGGER r AFTER DELETE ON t BEGIN DELETE FROM parent; DELETE FROM t; END;',
    );
    expect(await database.query('SELECT value FROM t;')).toEqual([{ value: "a; b'; c" }]);
  });

  test('never quote a bound value in an error', async () => {
    await database.execute('CREATE VIRTUAL TABLE search USING fts5 (words)');
    // The quote that isn't closed is bad FTS5 syntax, which shows only when the statement runs
    // with its value.
    const failing = database.query('SELECT * FROM search WHERE search MATCH ?', ['"my secret']);
    await expect(failing).rejects.toThrow(DatabaseError);
    await expect(failing).rejects.not.toThrow('secret');
  });
});

test('a page that goes away leaves no half transaction and nothing locked', async () => {
  const first = await (await connect()).open(path);
  await first.execute('CREATE TABLE t (value)');
  // Resolves once the first insert has run, so the transaction is surely under way when the test
  // goes on.
  await new Promise<void>((inside) => {
    const neverEnds = first.transaction(async (transaction) => {
      await transaction.execute('INSERT INTO t (value) VALUES (1)');
      inside();
      await new Promise(() => {});
    });
    neverEnds.catch(() => {});
  });
  // Has to wait behind the transaction that never ends. Its row is expected below and the
  // transaction's is not, so the one must be undone before the other is written.
  first.execute('INSERT INTO t (value) VALUES (2)').catch(() => {});
  const second = await (await connect()).open(path);
  expect(await second.query('SELECT value FROM t')).toEqual([{ value: 2 }]);
});

test('a database opens again after the host was killed with it open', async () => {
  // A folder named like the database with `.lock` added is there before the first open, which has
  // to succeed all the same.
  await mkdir(join(host.dataFolder, 'databases', 'app.db.lock'));
  const database = await (await connect()).open(path);
  await database.execute('CREATE TABLE t (value)');
  await host.restart();
  const reopened = await (await connect()).open(path);
  expect(await reopened.query('SELECT * FROM t')).toEqual([]);
});

// The first starts like a database's path and passes the check of the prefix in
// `createDatabasesService`, so a later step must refuse it. The second lacks the slash after the
// folder and the third lies elsewhere; that check refuses both.
test.each(['/databases/../../other.db', '/databases', '/support/wallet_zano_1'])(
  'nothing but a database is opened or deleted at %s',
  async (other) => {
    const databases = await connect();
    await expect(databases.open(other)).rejects.toMatchObject({ code: 'OutsideAppFolders' });
    await expect(databases.delete(other)).rejects.toMatchObject({ code: 'OutsideAppFolders' });
  },
);

test('a folder among the databases is not deleted', async () => {
  await mkdir(join(host.dataFolder, 'databases', 'folder'));
  await expect((await connect()).delete('/databases/folder')).rejects.toMatchObject({ code: 'NoDatabase' });
});

describe('a database that was lost begins anew and says so once', () => {
  const file = () => join(host.dataFolder, path);

  beforeEach(async () => {
    const database = await (await connect()).open(path);
    expect(database.loss).toBeNull();
    await database.execute('CREATE TABLE t (value)');
    await database.batch(
      Array.from({ length: 9 }, () => ({ sql: 'INSERT INTO t VALUES (?)', values: ['x'.repeat(4_000)] })),
    );
  });

  // Overwriting the first 64 bytes destroys SQLite's header. Overwriting the second half leaves
  // the header whole, so reading that alone would not reveal the damage.
  const damages: ReadonlyArray<[name: string, damage: (bytes: Buffer) => Buffer]> = [
    ['emptied', () => Buffer.alloc(0)],
    ['cut short', (bytes) => bytes.subarray(0, bytes.length / 2)],
    ['overwritten at its beginning', (bytes) => bytes.fill(7, 0, 64)],
    ['overwritten in its midst', (bytes) => bytes.fill(7, bytes.length / 2)],
  ];
  test.each(damages)('when its file was %s, which is kept beside it', async (_, damage) => {
    let damaged: Buffer = Buffer.alloc(0);
    await host.restart(async () => {
      damaged = damage(await readFile(file()));
      await writeFile(file(), damaged);
    });
    const databases = await connect();
    expect(await databases.exists(path)).toBe(true);
    const database = await databases.open(path);
    expect(database.loss).toBe('damaged');
    // Would fail if the old table were still there.
    await database.execute('CREATE TABLE t (value)');
    await database.close();
    expect((await databases.open(path)).loss).toBeNull();
    expect(await readFile(`${file()}.damaged-1`)).toEqual(damaged);
  });

  test('when its file is missing, unless it was deleted', async () => {
    await host.restart(() => rm(file()));
    let databases = await connect();
    expect(await databases.exists(path)).toBe(false);
    expect((await databases.open(path)).loss).toBe('missing');
    databases = await connect();
    await databases.delete(path);
    // A deleted database is not expected to be there, unlike the one that vanished above.
    expect((await databases.open(path)).loss).toBeNull();
  });
});

test('a query without end is ended, and the databases go on', async () => {
  // The limit is fixed when the service is created, so a host with 1,000 ms replaces the one from
  // `beforeEach`. With the default the test would wait 20 seconds.
  await host.stop();
  host = await startLocalHost(
    (environment) => ({ databases: createDatabasesService(environment, 1_000) }) as HostServiceTable,
  );
  const database = await (await connect()).open(path);
  await database.execute('CREATE TABLE t (value)');
  // `max` needs the rows of a recursion that has no end, so no result ever comes back.
  const endless = database.query(
    'WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT max(i) FROM n',
  );
  // Asked for while the query still runs, and it must succeed although the thread that had the
  // database open is ended.
  const next = database.execute('INSERT INTO t VALUES (1)');
  await expect(endless).rejects.toMatchObject({ code: 'Interrupted' });
  expect(await next).toBe(1);
});
