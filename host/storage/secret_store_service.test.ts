/*
 * Tests the secret store of a host against a real data folder and a keyring in memory, and holds
 * the fake to the same basic answers. The keyring can be locked, emptied or given another key, and
 * the files can be changed or blocked, to see that a value comes back right or the call fails with
 * a code that tells why. Most checks come after a restart, because a running host remembers its
 * master key and would hide what has happened to the stored one.
 */
import { mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { FakeSecretStore } from '#/platform/secret_store/fake_secret_store';
import type { SecretStore } from '#/platform/secret_store/secret_store';
import type { HostServiceTable } from '../services/host_service';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { MemoryKeyring } from '../testing/memory_keyring';
import { ownFolder } from '../testing/own_folder';
import { EntryFile } from './entry_file';
import { createSecretStoreService } from './secret_store_service';

const password = 'hwfD0p4mzLr1Jn8bUQ6u1w==';
/**
 * Made outside the host, so it outlives restarts and serves a second host too, as the system's
 * keyring does.
 */
let keyring: MemoryKeyring;
let host: LocalHost;

beforeEach(async () => {
  keyring = new MemoryKeyring();
  host = await startHost();
});
afterEach(() => host.stop());

function startHost(): Promise<LocalHost> {
  return startLocalHost(
    (environment) => ({ secretStore: createSecretStoreService(environment, keyring) }) as HostServiceTable,
  );
}

async function connect(): Promise<SecretStore> {
  return (await host.connect()).services.secretStore;
}

/** The app after the next start of the computer. */
async function restart(): Promise<SecretStore> {
  await host.restart();
  return connect();
}

/** Changes the records on the disk, checksums and copy included. */
async function tamper(change: (records: Map<string, unknown>) => void): Promise<SecretStore> {
  const log = { info() {}, warn() {} };
  // Saving through EntryFile leaves the file itself intact, so only the sealing can tell that a
  // record was changed.
  const file = new EntryFile<unknown>(join(host.dataFolder, 'secrets.entries'), { log, hold: ownFolder });
  const entries = await file.load();
  change(entries);
  await file.save(entries);
  return restart();
}

describe.each([
  ['the host', connect],
  ['the fake', async () => new FakeSecretStore()],
])('secrets of %s', (_, open) => {
  it('tells what is there from what is not', async () => {
    const store: SecretStore = await open();
    expect([await store.read('a'), await store.contains('a')]).toEqual([null, false]);
    await store.write('a', '');
    await store.write('b', password);
    expect([await store.read('a'), await store.contains('a')]).toEqual(['', true]);
    expect(await store.read('b')).toBe(password);
    await store.delete('b');
    // Deleting what is already gone is no error.
    await store.delete('b');
    expect([await store.read('b'), await store.contains('b')]).toEqual([null, false]);
  });

  it('takes calls in the order in which they were made', async () => {
    const store: SecretStore = await open();
    const first = store.write('a', '1');
    // Nothing is awaited between the calls, so each read must see just the writes made before it:
    // '1', then '2', then null. The undefined ones are the answers of write and delete.
    const reads = [
      store.read('a'),
      store.write('a', '2'),
      store.read('a'),
      store.delete('a'),
      store.read('a'),
    ];
    await first;
    expect(await Promise.all(reads)).toEqual(['1', undefined, '2', undefined, null]);
  });
});

it('keeps values sealed, in files of their owner alone', async () => {
  // With the keyring locked the master key goes into a file, which is then checked along with the
  // secrets.
  keyring.locked = true;
  await (await connect()).write('wallet_password_a', password);
  await host.restart();
  const stores = (await readdir(host.dataFolder)).filter((name) => name.includes('.entries'));
  // The secrets and the master keys, each with a copy.
  expect(stores.length).toBe(4);
  for (const name of stores) {
    const path = join(host.dataFolder, name);
    expect(await readFile(path, 'utf8')).not.toContain(password);
    // Windows doesn't keep these permission bits.
    if (process.platform !== 'win32') {
      expect((await stat(path)).mode & 0o777).toBe(0o600);
    }
  }
  expect(host.log.join()).not.toContain(password);
});

it('puts the master key into a file on a machine without a keyring, and says so once', async () => {
  keyring.locked = true;
  const store = await connect();
  await store.write('a', '1');
  await store.write('b', '2');
  // The second write finds the key in memory and has nothing to report.
  expect(host.log).toEqual([expect.stringMatching(/keyring can't be used \(AccessDenied\).*in a file/)]);
  // The reference to the master key says that it lies in the file. So 'c' is sealed with that same
  // key, and the keyring stays empty although it could be used now.
  keyring.locked = false;
  const next = await restart();
  await next.write('c', '3');
  expect([await next.read('a'), await next.read('c')]).toEqual(['1', '3']);
  expect(keyring.secrets.size).toBe(0);
});

it('waits for a locked keyring rather than to begin with a new key', async () => {
  await (await connect()).write('a', password);
  keyring.locked = true;
  const locked = await restart();
  const unavailable = { name: 'SecretStoreError', code: 'KeyringUnavailable' };
  await expect(locked.read('a')).rejects.toMatchObject(unavailable);
  await expect(locked.write('b', '')).rejects.toMatchObject(unavailable);
  // Neither answer needs the master key: the first only looks for the name, and the second finds
  // no record to open.
  expect([await locked.contains('a'), await locked.read('b')]).toEqual([true, null]);

  keyring.locked = false;
  expect(await (await restart()).read('a')).toBe(password);
  // A second entry would mean that the refused write had made a new key.
  expect(keyring.secrets.size).toBe(1);
});

it('never takes a lost or another key for the right one', async () => {
  await (await connect()).write('a', password);
  const [id = ''] = keyring.secrets.keys();
  // First the key is gone, then another one lies under its id. In both cases the fingerprint of
  // what is found differs from the id in the reference.
  for (const other of [null, Buffer.alloc(32).toString('base64')]) {
    keyring.secrets.delete(id);
    if (other) {
      keyring.secrets.set(id, other);
    }
    const store = await restart();
    await expect(store.read('a')).rejects.toMatchObject({ code: 'KeyMissing' });
    // A write must not begin with a new key either while a value sealed with the lost one is still
    // there.
    await expect(store.write('a', '')).rejects.toMatchObject({ code: 'KeyMissing' });
  }
  // With the last value that needed the key, the need for it has gone.
  const store = await restart();
  // Deleting needs no key. It leaves nothing sealed, so the next write may make a new key.
  await store.delete('a');
  await store.write('a', 'new');
  expect(await (await restart()).read('a')).toBe('new');
});

it('seals nothing with a key that the keyring lost while the host ran', async () => {
  const store = await connect();
  await store.write('a', 'old');
  await store.delete('a');
  // The host still has the old key in memory. A value sealed with it could not be opened after the
  // restart, so a store without values gets a new key.
  keyring.secrets.clear();
  await store.write('a', 'new');
  expect(await (await restart()).read('a')).toBe('new');
});

it('keeps the data folders of one machine apart', async () => {
  await (await connect()).write('a', password);
  const first = host;
  host = await startHost();
  await (await connect()).write('a', 'other');
  // Entries in the keyring are named by the fingerprint of their key, so the second folder's key
  // doesn't replace the first one's.
  expect(keyring.secrets.size).toBe(2);
  // Stopped here, because afterEach stops only the host that the variable holds by then.
  await host.stop();
  host = first;
  expect(await (await restart()).read('a')).toBe(password);
});

it('refuses a value that was put under another name', async () => {
  const store = await connect();
  await store.write('pin_hash_primary', 'the real one');
  await store.write('pin_hash_s1', 'known to the thief');
  // The name is bound into the sealing: a record sealed for 'pin_hash_s1' fails its check when it
  // is opened as 'pin_hash_primary'.
  const swapped = await tamper((records) => records.set('pin_hash_primary', records.get('pin_hash_s1')));
  await expect(swapped.read('pin_hash_primary')).rejects.toMatchObject({ code: 'Damaged' });
  expect(await swapped.read('pin_hash_s1')).toBe('known to the thief');
});

it('answers damage with an error, never with "absent"', async () => {
  const store = await connect();
  await store.write('a', '1');
  // Both are emptied, as one intact file might make up for the other.
  for (const name of ['secrets.entries', 'secrets.entries.copy']) {
    await writeFile(join(host.dataFolder, name), '');
  }
  const damaged = await restart();
  // Even the question for 'b', which was never written, gets the error: a damaged store can't tell
  // what it held.
  for (const attempt of [
    damaged.read('a'),
    damaged.contains('b'),
    damaged.write('b', ''),
    damaged.delete('a'),
  ]) {
    await expect(attempt).rejects.toMatchObject({ name: 'SecretStoreError', code: 'Damaged' });
  }
});

it('keeps the old value when a write fails', async () => {
  const store = await connect();
  await store.write('a', 'old');
  // A folder in the place of the temporary file makes each save fail.
  const obstacle = join(host.dataFolder, 'secrets.entries.tmp');
  await mkdir(obstacle);
  await expect(store.write('a', 'new')).rejects.toMatchObject({ name: 'SecretStoreError', code: 'EISDIR' });
  await expect(store.delete('a')).rejects.toMatchObject({ name: 'SecretStoreError' });
  expect(await store.read('a')).toBe('old');
  await rm(obstacle, { recursive: true });
  // This save writes all records, so a change left in memory by the failed calls would reach the
  // disk with it.
  await store.write('b', '');
  expect(await (await restart()).read('a')).toBe('old');
});
