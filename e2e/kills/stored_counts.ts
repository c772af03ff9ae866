/*
 * Writes rising numbers into five stores of a host and reads back how far each one got. countUp
 * and readCounts share the names, paths and sizes below, so a value that was cut off can be told
 * from a whole one. Reading throws for partial data and answers 0 for a store that is still empty.
 */
import type { HostServices } from '#/platform/host_services';

const createTable = 'CREATE TABLE IF NOT EXISTS counts (count INTEGER)';
const database = '/databases/counts.db';
const file = '/support/count';
/**
 * Several rows go into one batch, so a batch stored in part shows as a count with fewer rows.
 */
const rowsPerCount = 3;
const copiesPerFile = 20_000;

/** How far each store got. */
export interface StoredCounts {
  readonly first: number;
  readonly second: number;
  readonly secret: number;
  readonly file: number;
  readonly rows: number;
}

export type Store = keyof StoredCounts;

/** Counts up in every store at once, until the host is gone, and tells each number that was acknowledged. */
export async function countUp(
  services: HostServices,
  from: number,
  onAcknowledged: (store: Store, count: number) => void,
): Promise<never> {
  const { preferences, secretStore, files, databases } = services;
  const { number } = await databases.open(database);
  await databases.execute(number, createTable, []);
  for (let count = from; ; count += 1) {
    const insert = { sql: 'INSERT INTO counts VALUES (?)', values: [count] };
    // All five writes begin before any is awaited, so a kill can hit them together. The first
    // preference is sent before the second, and repeatKills relies on that order.
    const writes: Record<Store, Promise<unknown>> = {
      first: preferences.write('first', { kind: 'int', value: count }),
      second: preferences.write('second', { kind: 'int', value: count }),
      secret: secretStore.write('count', String(count)),
      file: files.writeBytes(file, Buffer.from(fileText(count))),
      rows: databases.batch(number, new Array(rowsPerCount).fill(insert)),
    };
    // Reports each store as soon as it answers, without waiting for the slowest. A number still on
    // its way at the kill is never claimed.
    const acknowledged = Object.entries(writes).map(async ([store, write]) => {
      await write;
      onAcknowledged(store as Store, count);
    });
    // The next number waits for all five, so the stores are at most one apart.
    await Promise.all(acknowledged);
  }
}

/** Throws for what is there in part. */
export async function readCounts(services: HostServices): Promise<StoredCounts> {
  const { preferences, secretStore, files, databases } = services;
  const stored = await preferences.load();
  const [first, second] = ['first', 'second'].map((name) => Number(stored.get(name)?.value ?? 0));
  const text = (await files.exists(file)) ? Buffer.from(await files.readBytes(file)).toString() : '';
  // parseInt stops at the first space, so "12 12 12 " gives 12. An empty text gives NaN, which
  // becomes 0.
  const written = Number.parseInt(text, 10) || 0;
  if (written > 0 && text !== fileText(written)) {
    throw new Error(`The file is broken: ${text.length} characters`);
  }
  return {
    first: first ?? 0,
    second: second ?? 0,
    secret: Number(await secretStore.read('count')),
    file: written,
    rows: await readRows(databases),
  };
}

async function readRows(databases: HostServices['databases']): Promise<number> {
  const { number, loss } = await databases.open(database);
  await databases.execute(number, createTable, []);
  // Finds counts that don't have exactly three rows.
  const broken = `SELECT count FROM counts GROUP BY count HAVING count(*) <> ${rowsPerCount}`;
  const halves = await databases.query(number, broken, []);
  if (loss || halves.length > 0) {
    throw new Error(`The database is ${loss ?? 'broken'}, ${halves.length} batches are there in part`);
  }
  const [row] = await databases.query(number, 'SELECT max(count) AS latest FROM counts', []);
  await databases.close(number);
  // max over an empty table is null, which Number turns into 0.
  return Number(row?.latest);
}

/**
 * The count repeated with spaces: 12 gives 60,000 characters, so a text that was cut short differs
 * from the expected one.
 */
function fileText(count: number): string {
  return `${count} `.repeat(copiesPerFile);
}
