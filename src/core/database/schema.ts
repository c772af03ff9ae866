/*
 * Holds the table definitions and the steps that bring a database file to the newest layout.
 * `upgradeSchema` compares the stored user version with `schemaVersion`: a new file gets the full
 * set from `createTable`, an older one the missing entries of `upgrades` in ascending order. Both
 * routes share the `createTable` texts, so they must end in the same tables. Work goes through the
 * transaction that is passed in, and the version is written last.
 */
import type { SqlTransaction } from '#/platform/databases/databases';

/**
 * Must equal the last `to` in `upgrades`. Raised alone, it would mark older files as current
 * without changing them.
 */
const schemaVersion = 5;

/** Every table is keyed by the wallet first, so that all that is known of one wallet can be dropped. */
export const walletTables = [
  'tx_cache',
  'tx_notes',
  'sent_recipients',
  'shared_notes_remote',
  'shared_notes_dirty',
] as const;

/**
 * Changing a text here also changes what earlier upgrade steps create, so a later ALTER for the
 * same column would fail on files that pass through both.
 */
const createTable: Record<(typeof walletTables)[number], string> = {
  tx_cache: `CREATE TABLE tx_cache (
    wallet_id TEXT NOT NULL,
    tx_id TEXT NOT NULL,
    asset_id TEXT NOT NULL DEFAULT '',
    amount TEXT NOT NULL,
    incoming INTEGER NOT NULL,
    confirmations INTEGER NOT NULL,
    timestamp INTEGER NOT NULL,
    last_synced_at INTEGER NOT NULL,
    comment TEXT NOT NULL DEFAULT '',
    PRIMARY KEY (wallet_id, tx_id, asset_id)
  )`,
  tx_notes: `CREATE TABLE tx_notes (
    wallet_id TEXT NOT NULL,
    tx_id TEXT NOT NULL,
    note TEXT NOT NULL,
    updated_at INTEGER NOT NULL,
    PRIMARY KEY (wallet_id, tx_id)
  )`,
  sent_recipients: `CREATE TABLE sent_recipients (
    wallet_id TEXT NOT NULL,
    tx_id TEXT NOT NULL,
    address TEXT NOT NULL,
    alias TEXT NOT NULL DEFAULT '',
    PRIMARY KEY (wallet_id, tx_id)
  )`,
  shared_notes_remote: `CREATE TABLE shared_notes_remote (
    wallet_id TEXT NOT NULL,
    tx_hash TEXT NOT NULL,
    device_id TEXT NOT NULL,
    author TEXT NOT NULL DEFAULT '',
    note TEXT NOT NULL DEFAULT '',
    updated_at INTEGER NOT NULL,
    deleted INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (wallet_id, tx_hash, device_id)
  )`,
  shared_notes_dirty: `CREATE TABLE shared_notes_dirty (
    wallet_id TEXT NOT NULL,
    tx_hash TEXT NOT NULL,
    note TEXT NOT NULL DEFAULT '',
    deleted INTEGER NOT NULL DEFAULT 0,
    updated_at INTEGER NOT NULL,
    PRIMARY KEY (wallet_id, tx_hash)
  )`,
};

/**
 * Named on both sides of the copy, so that column order can't matter. `comment` exists by then
 * because step 3 has added it.
 */
const txCacheColumns =
  'wallet_id, tx_id, asset_id, amount, incoming, confirmations, timestamp, last_synced_at, comment';

/** What leads to each version from the one before. */
const upgrades: ReadonlyArray<{ readonly to: number; readonly statements: readonly string[] }> = [
  { to: 2, statements: [createTable.sent_recipients] },
  { to: 3, statements: ["ALTER TABLE tx_cache ADD COLUMN comment TEXT NOT NULL DEFAULT ''"] },
  { to: 4, statements: [createTable.shared_notes_remote, createTable.shared_notes_dirty] },
  {
    to: 5,
    statements: [
      'ALTER TABLE tx_cache RENAME TO tx_cache_v4',
      createTable.tx_cache,
      `INSERT INTO tx_cache (${txCacheColumns}) SELECT ${txCacheColumns} FROM tx_cache_v4`,
      'DROP TABLE tx_cache_v4',
    ],
  },
];

/**
 * Brings a new or older database to the present schema. One of a newer app stays as it is. `onNew` ends before a new one
 * counts as there.
 */
export async function upgradeSchema(transaction: SqlTransaction, onNew: () => Promise<void>): Promise<void> {
  const version = await transaction.getUserVersion();
  if (version >= schemaVersion) {
    return;
  }
  if (version === 0) {
    await onNew();
  }
  // Version 3, for example, skips steps 2 and 3 and runs the statements of 4 and 5.
  const statements =
    version === 0
      ? walletTables.map((table) => createTable[table])
      : upgrades.filter(({ to }) => version < to).flatMap((upgrade) => upgrade.statements);
  for (const statement of statements) {
    // One at a time, since the rebuild renames, creates, copies and drops in that order.
    await transaction.execute(statement);
  }
  await transaction.setUserVersion(schemaVersion);
}
