/*
 * Drives `AppDatabase` through a fake device, whose databases can be told to fail and can be
 * opened by path behind its back. The first half is about time: callers share one open, and a call
 * stays with the profile that was loaded when it was made, even if the profile changes before it
 * is done. The rest upgrades old files, lets an upgrade fail halfway, and deletes a wallet's rows.
 * A change of profile takes two steps here: set `profile.id`, then call `resetForProfile`, without
 * which the old file stays in use.
 */
import { expect, test, vi } from 'vitest';
import type { Database } from '#/platform/databases/databases';
import { createFakeDevice } from '#/platform/fake_device';
import { ActiveProfile } from '../profile/active_profile';
import { ProfileId } from '../profile/profile_id';
import { ProfilePaths } from '../profile/profile_paths';
import { AppDatabase } from './app_database';

const decoy = '0123456789ab';

/**
 * Each call makes a device of its own, so tests share no files. The path is passed as a function
 * because `AppDatabase` asks for it anew after each `close`, when another profile may be loaded.
 */
function setUp() {
  const device = createFakeDevice();
  const profile = new ActiveProfile();
  const paths = new ProfilePaths(profile, device);
  const appDatabase = new AppDatabase(device.databases, () => paths.databaseFile());
  return { device, profile, paths, appDatabase };
}

const walletsWithNotes = async (database: Database) =>
  (await database.query('SELECT wallet_id FROM tx_notes ORDER BY wallet_id')).map((row) => row.wallet_id);

const addNote = async (appDatabase: AppDatabase, walletId: string) =>
  (await appDatabase.database()).execute("INSERT INTO tx_notes VALUES (?, 'tx', 'note', 0)", [walletId]);

test('the first callers share one open, and its failure until the database is closed', async () => {
  const { device, appDatabase } = setUp();
  device.databases.openError = new Error('disk');
  // Both calls are made before anything is awaited, so the second finds the file that the first
  // one chose.
  const [first, second] = [appDatabase.database(), appDatabase.database()];
  await expect(first).rejects.toThrow('disk');
  await expect(second).rejects.toThrow('disk');
  device.databases.openError = null;
  // Opening would work by now, but the failed attempt is kept until `close` lets go of it.
  await expect(appDatabase.database()).rejects.toThrow('disk');

  await appDatabase.close();
  const opened = await Promise.all([appDatabase.database(), appDatabase.database()]);
  expect(opened[0]).toBe(opened[1]);
});

test('each profile has a database of its own, also when a call waits during the change', async () => {
  const { profile, paths, device, appDatabase } = setUp();
  await addNote(appDatabase, 'real wallet');
  await appDatabase.close();

  // Not awaited on purpose. `database()` picks its file before its first wait, so this note is
  // bound to the real profile although the id changes on the next line.
  const late = addNote(appDatabase, 'late real wallet');
  profile.id = decoy;
  await appDatabase.resetForProfile();
  await addNote(appDatabase, 'decoy wallet');
  expect(await walletsWithNotes(await appDatabase.database())).toEqual(['decoy wallet']);

  // It was in time for its own profile, or it fails.
  await late.catch(() => {});
  // Opened by its path, because `appDatabase` now stands for the other profile.
  const real = await device.databases.open(await paths.databaseFileFor('real'));
  // `toContain` rather than an exact list: the late note may be there or not.
  expect(await walletsWithNotes(real)).toContain('real wallet');
  expect(await walletsWithNotes(real)).not.toContain('decoy wallet');
});

/** The tables as earlier versions of the app made them. */
const oldTxCache = (columns: string) => `CREATE TABLE tx_cache (
  wallet_id TEXT NOT NULL, tx_id TEXT NOT NULL, asset_id TEXT NOT NULL DEFAULT '', amount TEXT NOT NULL,
  incoming INTEGER NOT NULL, confirmations INTEGER NOT NULL, timestamp INTEGER NOT NULL,
  last_synced_at INTEGER NOT NULL${columns}, PRIMARY KEY (wallet_id, tx_id))`;
const oldNotes = `CREATE TABLE tx_notes (wallet_id TEXT NOT NULL, tx_id TEXT NOT NULL, note TEXT NOT NULL,
  updated_at INTEGER NOT NULL, PRIMARY KEY (wallet_id, tx_id))`;
const oldRecipients = `CREATE TABLE sent_recipients (wallet_id TEXT NOT NULL, tx_id TEXT NOT NULL,
  address TEXT NOT NULL, alias TEXT NOT NULL DEFAULT '', PRIMARY KEY (wallet_id, tx_id))`;
/**
 * Values in the order of the columns of `oldTxCache`, up to `last_synced_at`. The numbers differ
 * from each other, so a copy that swaps two columns is noticed; the negative timestamp has to keep
 * its sign.
 */
const oldRow = "'w', 'tx', 'asset', '100', 1, 7, -5, 6";

/**
 * Describes every table by its columns in order, with type, null rule, default and place in the
 * primary key. Since it starts from the list of all tables, a helper table left over from an
 * upgrade would show up as a difference too.
 */
async function columnsOf(database: Database) {
  const tables = await database.query("SELECT name FROM sqlite_schema WHERE type = 'table' ORDER BY name");
  return Promise.all(
    tables.map(async ({ name }) => [
      name,
      await database.query(
        'SELECT name, type, "notnull", dflt_value, pk FROM pragma_table_info(?) ORDER BY cid',
        [name ?? null],
      ),
    ]),
  );
}

// Version 1 has neither the `comment` column nor `sent_recipients`, so its row must come out with
// the default comment. Version 3 has both, and its "rent" must survive.
test.each([
  {
    version: 1,
    statements: [oldTxCache(''), oldNotes, `INSERT INTO tx_cache VALUES (${oldRow})`],
    comment: '',
  },
  {
    version: 3,
    statements: [
      oldTxCache(", comment TEXT NOT NULL DEFAULT ''"),
      oldNotes,
      oldRecipients,
      `INSERT INTO tx_cache VALUES (${oldRow}, 'rent')`,
    ],
    comment: 'rent',
  },
])('a database of version $version gets the present tables and keeps its rows', async (old) => {
  const { device, paths, appDatabase } = setUp();
  // Built at the very path that `appDatabase` will open later, so that it finds an old file there
  // instead of beginning a new one.
  const file = await device.databases.open(await paths.databaseFile());
  await file.transaction(async (transaction) => {
    for (const statement of old.statements) {
      await transaction.execute(statement);
    }
    // Set together with the tables, so that the file does not claim a version whose tables it
    // lacks.
    await transaction.setUserVersion(old.version);
  });

  const upgraded = await appDatabase.database();
  expect(await upgraded.query('SELECT * FROM tx_cache')).toEqual([
    {
      wallet_id: 'w',
      tx_id: 'tx',
      asset_id: 'asset',
      amount: '100',
      incoming: 1,
      confirmations: 7,
      timestamp: -5,
      last_synced_at: 6,
      comment: old.comment,
    },
  ]);
  // A second device with nothing on it: its database is made from nothing and serves as the
  // measure for the upgraded one.
  const fresh = await setUp().appDatabase.database();
  expect(await columnsOf(upgraded)).toEqual(await columnsOf(fresh));
  expect(await upgraded.getUserVersion()).toBe(await fresh.getUserVersion());
});

test('an upgrade that fails leaves the old database whole', async () => {
  const { device, paths, appDatabase } = setUp();
  const file = await device.databases.open(await paths.databaseFile());
  // The third statement takes the name of a table that the upgrade wants to create, which makes it
  // fail on the way.
  await file.batch([
    { sql: oldTxCache('') },
    { sql: `INSERT INTO tx_cache VALUES (${oldRow})` },
    { sql: 'CREATE TABLE tx_cache_v4 (in_the_way)' },
  ]);
  await file.transaction((transaction) => transaction.setUserVersion(1));

  await expect(appDatabase.database()).rejects.toThrow('tx_cache_v4');
  // The version has to stay at 1 along with the rows; if it had moved on, the next start would
  // take the old tables for upgraded ones.
  expect(await file.getUserVersion()).toBe(1);
  expect(await file.query('SELECT amount FROM tx_cache')).toEqual([{ amount: '100' }]);
  await expect(file.query('SELECT * FROM sent_recipients')).rejects.toThrow();
});

test('deleting rows begins no database, and one that can not be looked for is no missing one', async () => {
  const { device, paths, appDatabase } = setUp();
  const path = await paths.databaseFile();
  await appDatabase.deleteWalletRows('w');
  expect(await device.databases.exists(path)).toBe(false);

  await addNote(appDatabase, 'w');
  await appDatabase.close();
  device.databases.openError = new Error('locked');
  // A file that exists but won't open must reject: its rows are still there, and the caller would
  // otherwise take them for deleted.
  await expect(appDatabase.deleteWalletRows('w')).rejects.toThrow('locked');
  device.databases.openError = null;
  // Drops the failed open, which would otherwise be handed to the next call as well.
  await appDatabase.close();

  vi.spyOn(device.databases, 'exists').mockRejectedValueOnce(new Error('disk'));
  await expect(appDatabase.deleteWalletRows('w')).rejects.toThrow('disk');
  // No `close` is needed after a failed look for the file, unlike after a failed open.
  expect(await walletsWithNotes(await appDatabase.database())).toEqual(['w']);
});

test('rows are deleted in the profile that was loaded when it was asked for', async () => {
  const { profile, appDatabase } = setUp();
  // The same wallet id is noted in both profiles. The real one comes last, so it is the loaded one
  // when the loop ends.
  for (const id of [decoy, ProfileId.real]) {
    profile.id = id;
    await addNote(appDatabase, 'w');
    await appDatabase.resetForProfile();
  }
  // Not awaited, so the profile changes while the deletion is under way. It has already chosen the
  // real profile's file.
  const deletion = appDatabase.deleteWalletRows('w');
  profile.id = decoy;
  await appDatabase.resetForProfile();
  await deletion;
  // The decoy's row is still there; the check after it shows that the real one's has gone.
  expect(await walletsWithNotes(await appDatabase.database())).toEqual(['w']);

  profile.id = ProfileId.real;
  await appDatabase.resetForProfile();
  expect(await walletsWithNotes(await appDatabase.database())).toEqual([]);
});

test('deleting the rows of a wallet leaves those of the others, in every table', async () => {
  const { appDatabase } = setUp();
  const database = await appDatabase.database();
  // Written out by hand instead of taken from `walletTables`: a table missing there would keep its
  // row for "gone" and fail below. The question mark takes the wallet's id; both wallets use the
  // same transaction id, so nothing but the wallet tells the rows apart.
  const tables: Array<[name: string, values: string]> = [
    ['tx_cache', "?, 'tx', '', '1', 1, 0, 0, 0, ''"],
    ['tx_notes', "?, 'tx', '', 0"],
    ['sent_recipients', "?, 'tx', '', ''"],
    ['shared_notes_remote', "?, 'tx', 'd', '', '', 0, 0"],
    ['shared_notes_dirty', "?, 'tx', '', 0, 0"],
  ];
  for (const [table, values] of tables) {
    await database.execute(`INSERT INTO ${table} VALUES (${values})`, ['gone']);
    await database.execute(`INSERT INTO ${table} VALUES (${values})`, ['kept']);
  }
  await appDatabase.deleteWalletRows('gone');
  for (const [table] of tables) {
    expect(await database.query(`SELECT wallet_id FROM ${table}`)).toEqual([{ wallet_id: 'kept' }]);
  }
});
