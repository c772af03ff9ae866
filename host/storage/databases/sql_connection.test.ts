/*
 * Tests SqlConnection on real files, with the faults a disk can have. The largest test records
 * what two sessions of writing do to the disk, lays out what a crash could leave after each step,
 * and opens every result to compare its rows with those already acknowledged. The others make
 * writes fail, or leave a stale log beside a deleted database.
 */
import fs, { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { SqlConnection } from './sql_connection';
import { type PowerCut, RecordedDisk } from './testing/recorded_disk';

/**
 * A count that isn't a multiple of this shows a batch that took effect in part: 12 rows leave a
 * remainder of 2.
 */
const rowsPerBatch = 5;

// Flushes of folders are recorded, too, which Windows has none of.
test.skipIf(process.platform === 'win32')(
  'a committed write survives a killed process and a power cut at any moment',
  () => {
    const folder = mkdtempSync(join(tmpdir(), 'wallet-disk-'));
    const disk = new RecordedDisk(folder);
    const found = `${folder}-found`;
    try {
      const acknowledged = writeBatches(disk, join(folder, 'a.db'));
      // A fixed seed makes the same choices in each run, so a fault can be found again.
      const random = randomNumbers(7);
      const cuts: Record<string, PowerCut> = {
        'killed process': { keepsName: () => true, keepsChange: () => true },
        'only what was flushed': { keepsName: () => false, keepsChange: () => false },
        'some of the rest': { keepsName: () => random() < 0.7, keepsChange: () => random() < 0.5 },
      };
      const faults: string[] = [];
      for (let steps = 0; steps <= disk.length; steps += 1) {
        // The rows of the last batch that had returned by this step. With batches acknowledged at
        // steps 40 and 60, a cut at step 50 promises 5 rows.
        const promised = acknowledged.findLast(([at]) => at <= steps)?.[1] ?? 0;
        for (const [name, cut] of Object.entries(cuts)) {
          disk.layOut(steps, found, cut);
          const rows = countRows(join(found, 'a.db'));
          // More rows than promised are no fault, since a commit can reach the disk before batch
          // returns. Anything but a number is the complaint of the integrity check.
          if (typeof rows !== 'number' || rows < promised || rows % rowsPerBatch !== 0) {
            faults.push(`${name} at step ${steps}: ${rows} of ${promised} rows`);
          }
        }
      }
      // Without enough recorded steps the loop would find no faults and prove nothing.
      expect(disk.length).toBeGreaterThan(100);
      expect(faults).toEqual([]);
    } finally {
      disk.restore();
      rmSync(folder, { recursive: true, force: true });
      rmSync(found, { recursive: true, force: true });
    }
  },
);

function newFile(): string {
  const folder = mkdtempSync(join(tmpdir(), 'wallet-sql-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return join(folder, 'a.db');
}

test('a full disk keeps nobody from reading, and a refused write leaves no trace', () => {
  const file = newFile();
  const first = SqlConnection.openFile(file);
  first.batch([{ sql: 'CREATE TABLE t (value)' }, { sql: 'INSERT INTO t VALUES (1)' }]);
  first.close();
  const write = vi.spyOn(fs, 'writeSync').mockImplementation(() => {
    throw Object.assign(new Error('no space left'), { code: 'ENOSPC' });
  });
  onTestFinished(() => write.mockRestore());
  // Opened while writeSync already fails, so opening an existing database has to get by without
  // it.
  const connection = SqlConnection.openFile(file);
  const insert = [{ sql: 'INSERT INTO t VALUES (2)' }];
  expect(() => connection.batch(insert)).toThrow('disk I/O error');
  expect(connection.query('SELECT value FROM t', [])).toEqual([{ value: 1 }]);
  write.mockRestore();
  // The same connection must be able to begin again after the refused batch. The value 2 then
  // appears once, not twice.
  connection.batch(insert);
  expect(connection.query('SELECT value FROM t', [])).toEqual([{ value: 1 }, { value: 2 }]);
  connection.close();
});

test('nothing of a deleted database comes back out of a log that a killed host left behind', () => {
  const file = newFile();
  const killed = SqlConnection.openFile(file);
  killed.execute('CREATE TABLE old (value)', []);
  // Copied while the connection is open, because closing writes the log back and removes it.
  copyFileSync(`${file}-wal`, `${file}-left`);
  killed.close();
  rmSync(file);
  // Now the log lies there without its database, and openFile has to begin a new one beside it.
  fs.renameSync(`${file}-left`, `${file}-wal`);
  const connection = SqlConnection.openFile(file);
  expect(connection.query('SELECT name FROM sqlite_schema', [])).toEqual([]);
  connection.close();
});

/** Answers how many rows were committed by which step. */
function writeBatches(disk: RecordedDisk, file: string): Array<readonly [step: number, rows: number]> {
  const acknowledged: Array<readonly [number, number]> = [];
  let rows = 0;
  // Two sessions, so that closing and opening again are among the recorded steps. They come to 35
  // rows.
  for (const batches of [4, 3]) {
    const connection = SqlConnection.openFile(file);
    // So that the log is written back to the database while it is in use.
    connection.query('PRAGMA wal_autocheckpoint = 6', []);
    connection.execute('CREATE TABLE IF NOT EXISTS t (value TEXT)', []);
    for (let batch = 0; batch < batches; batch += 1) {
      const sql = 'INSERT INTO t VALUES (?)';
      connection.batch(Array.from({ length: rowsPerBatch }, () => ({ sql, values: ['x'.repeat(900)] })));
      rows += rowsPerBatch;
      // Noted after batch has returned: from this step on the rows must survive any cut.
      acknowledged.push([disk.length, rows]);
    }
    connection.close();
  }
  return acknowledged;
}

function countRows(file: string): unknown {
  const connection = SqlConnection.openFile(file);
  try {
    const [check] = connection.query('PRAGMA integrity_check', []);
    const [table] = connection.query("SELECT count(*) AS tables FROM sqlite_schema WHERE name = 't'", []);
    // A cut before the table was committed leaves none, which counts as 0 rows; counting in it
    // would throw.
    const [count] = table?.tables ? connection.query('SELECT count(*) AS rows FROM t', []) : [{ rows: 0 }];
    return check?.integrity_check === 'ok' ? count?.rows : check?.integrity_check;
  } finally {
    connection.close();
  }
}

function randomNumbers(seed: number): () => number {
  let last = seed;
  return () => {
    // The product stays below 2^53, so it is exact as a number. Seed 7 gives 337897 first, and
    // about 0.00016 as the result.
    last = (last * 48_271) % 2_147_483_647;
    return last / 2_147_483_647;
  };
}
