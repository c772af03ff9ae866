/*
 * Reads one master key through a keyring that refuses, with a clock that the test moves by hand,
 * to see how long a refusal is remembered.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { MemoryKeyring } from '../testing/memory_keyring';
import { ownFolder } from '../testing/own_folder';
import { MasterKeys } from './master_keys';

it('asks a locked keyring once for a burst of reads, and again a little later', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-keys-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const keyring = new MemoryKeyring();
  const environment = { dataFolder: folder, hold: ownFolder, log: { info: () => {}, warn: () => {} } };
  const reference = await new MasterKeys(environment, keyring).provide();

  let now = 0;
  // The instance that made the key has it in memory and would not ask the keyring.
  const keys = new MasterKeys(environment, keyring, () => now);
  keyring.locked = true;
  for (let read = 0; read < 3; read++) {
    await expect(keys.get(reference)).rejects.toMatchObject({ code: 'KeyringUnavailable' });
  }
  expect(keyring.reads).toBe(1);
  keyring.locked = false;
  // The refusal stands while now is below 0 + 5,000, so at exactly 5,000 the keyring is asked
  // again.
  now = 5_000;
  expect(await keys.get(reference)).toHaveLength(32);
});
