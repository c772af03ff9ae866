import { closeSync, existsSync, openSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import sqlite, { type Database } from 'node-sqlite3-wasm';
import { DatabaseError, type SqlRow } from '#/platform/databases/databases';
import { flushFolder } from '../atomic_file';
import { patientlySync } from '../patiently';

/** Opens or begins it. */
export function openDatabaseFile(file: string): Database {
  // Trouble with looking is an error: a new database would take the place of the old one.
  if (!statSync(file, { throwIfNoEntry: false })) {
    createDurable(file);
  }
  return openDurable(file);
}

/** Moves a closed database out of the way, with its log and as it is: somebody may still get something out of it. */
export function setDatabaseAside(file: string): void {
  let number = 1;
  while (existsSync(file + asideSuffix + number)) {
    number += 1;
  }
  // The log first: alone, it would be taken for a deleted database's.
  for (const suffix of ['-wal', '']) {
    if (existsSync(file + suffix)) {
      patientlySync(() => renameSync(file + suffix, file + asideSuffix + number + suffix));
    }
  }
  flushFolder(dirname(file));
}

/** Removes a closed database with all that lies beside it, for good even when the power fails next. */
export function removeDatabase(file: string): void {
  const folder = dirname(file);
  if (!existsSync(folder)) {
    return;
  }
  if (statSync(file, { throwIfNoEntry: false })?.isDirectory()) {
    throw new DatabaseError('NoDatabase', 'A folder is no database and is not deleted.');
  }
  for (const name of readdirSync(folder)) {
    if (name.startsWith(basename(file) + asideSuffix)) {
      patientlySync(() => rmSync(join(folder, name), { force: true }));
    }
  }
  removeFiles(file);
}

const asideSuffix = '.damaged-';
const unfinished = '.new';

function removeFiles(file: string): void {
  for (const name of [file + unfinished, file]) {
    // The database itself goes last: while it is there, something is left to remove.
    for (const suffix of ['-wal', '-shm', '-journal', '.lock', '']) {
      patientlySync(() => rmSync(name + suffix, { recursive: suffix === '.lock', force: true }));
    }
  }
  flushFolder(dirname(file));
}

/** Elsewhere first: a power cut during the very first write would leave a file that never opens again. */
function createDurable(file: string): void {
  // The log of a database that was deleted without it would be taken for the new one's.
  removeFiles(file);
  openDurable(file + unfinished).close();
  patientlySync(() => renameSync(file + unfinished, file));
}

/**
 * A committed write survives a killed process and a power cut only with exactly these settings: after
 * either, this build of the library never rolls back the journal that it keeps by default, and the file
 * stays damaged. A write-ahead log doesn't depend on that. Here it needs the exclusive lock, and a first
 * read, so that the log is there to be made durable in its folder.
 */
function openDurable(file: string): Database {
  // The library's mark of an open file; a killed process leaves it behind.
  patientlySync(() => rmSync(`${file}.lock`, { recursive: true, force: true }));
  // The library gives up at once on a file that somebody copies.
  patientlySync(() => closeSync(openSync(file, 'a', 0o600)));
  const database = new sqlite.Database(file);
  try {
    database.exec('PRAGMA locking_mode = EXCLUSIVE');
    const mode = database.get('PRAGMA journal_mode = WAL') as SqlRow | null;
    if (mode?.journal_mode !== 'wal') {
      throw new DatabaseError('CannotOpen', 'The database can not keep a write-ahead log.');
    }
    database.exec('PRAGMA synchronous = FULL');
    database.exec('PRAGMA user_version');
    flushFolder(dirname(file));
    database.exec('PRAGMA foreign_keys = ON');
    return database;
  } catch (error) {
    database.close();
    throw error;
  }
}
