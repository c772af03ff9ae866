/*
 * Runs the decoy backup against in-memory files and preferences, with one decoy wallet and a
 * capture that seals a fixed record. Most tests go through `publish`, which plays a whole sync and
 * answers whether there was something to do, so a true followed by a false shows that a change is
 * published once. `changes` counts the calls that ask for a new backup, and `captures` the seals
 * made. Tests change the shared variables `keysets` and `profile` midway; `beforeEach` sets them
 * up anew.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../../coins/coin_type';
import { secureRandom } from '../../crypto/secure_random';
import { WalletRegistry } from '../../registry/wallet_registry';
import { AccountKeyset } from '../format/account_keyset';
import { seedRecord } from '../format/testing/seed_texts';
import { SeedCaptured, type SeedCaptureResult } from '../seeds/seed_capture_result';
import { SeedCoverage } from '../seeds/seed_coverage';
import { SeedCoverageStore } from '../seeds/seed_coverage_store';
import { SeedOutbox } from '../seeds/seed_outbox';
import { DecoyBackup } from './decoy_backup';

/**
 * Shared by the outbox, the coverage and the decoys. `publish` also reads the state file below it.
 */
const folder = '/support/cloud_backup/decoys';
const record = seedRecord('<ethereum>');
const { fingerprint } = record;
const none: ReadonlySet<string> = new Set();

/**
 * Replaced within a test to play an account whose keys have changed.
 */
let keysets: [AccountKeyset];
let files: FakeFileSystem;
let registry: WalletRegistry;
/**
 * An object that `decoyLoaded` reads at each call, so a test can change the profile after `decoys`
 * was made.
 */
let profile: { isDecoyLoaded: boolean };
let outbox: SeedOutbox;
let decoys: DecoyBackup;
let changes: number;
let captures: number;

beforeEach(async () => {
  keysets = [AccountKeyset.generate('ks_1', 1, secureRandom)];
  files = new FakeFileSystem();
  const clock = new FakeClock();
  outbox = new SeedOutbox({ files, folder, random: secureRandom, prepare: async () => {} });
  const coverage = new SeedCoverageStore(files, folder);
  registry = new WalletRegistry(new FakePreferences());
  const { displayName, expectedAddress: receiveAddress } = record;
  await registry.add({ id: 'decoy', coin: CoinType.ethereum, displayName, receiveAddress, createdAt: 1 });
  profile = { isDecoyLoaded: false };
  captures = 0;
  changes = 0;
  decoys = new DecoyBackup({
    files,
    folder,
    outbox,
    coverage,
    clock,
    registry: async () => registry,
    preferences: new FakePreferences(),
    decoyLoaded: () => profile.isDecoyLoaded,
    // Stands in for the real capture: it seals the same record whichever wallet is due, so these
    // tests work with a single decoy.
    newCapture: ({ all }) => ({
      async captureAll() {
        const results = new Map<string, SeedCaptureResult>();
        for (const { id } of all) {
          // A skipped wallet is one whose phrase the user took out, and it must not be sealed
          // again.
          if ((await coverage.forWallet(id))?.state !== 'skipped' && keysets[0]) {
            captures += 1;
            await outbox.put(record, keysets[0], 1);
            const updatedAtMs = clock.now();
            await coverage.put(
              new SeedCoverage({ key: id, coin: 'ethereum', state: 'captured', fingerprint, updatedAtMs }),
            );
            results.set(id, new SeedCaptured({ record, verified: true }));
          }
        }
        return results;
      },
    }),
  });
  decoys.onChanged = () => {
    changes += 1;
  };
});

/** What a sync does with them. */
async function publish({ removed = none } = {}): Promise<boolean> {
  // Captures first, so that a phrase sealed just now is already in the plan. `isPending` has to be
  // read before `published`, which clears what was waiting.
  await decoys.captureMissing(keysets);
  const isPending = await decoys.hasPending(keysets);
  const plan = await decoys.plan(keysets);
  // Before the first write there is no state file, and the backup counts as empty.
  const { inBackup = [] } = JSON.parse(
    (await files.exists(`${folder}/state/decoy_backup.json`))
      ? await files.readText(`${folder}/state/decoy_backup.json`)
      : '{}',
  );
  const added = plan.records.map((decoy) => decoy.fingerprint);
  // Plays the backup's side: a purge drops all decoys, otherwise the new ones join those already
  // held. Removals and phrases that the user took out are then subtracted.
  const kept = plan.purge ? [] : [...inBackup, ...added];
  const held = new Set(kept.filter((id) => !plan.removals.has(id) && !removed.has(id)));
  await decoys.published(plan, 'gen_1', { held, removed });
  return isPending;
}

test('a decoy comes into the backup once, and leaves it when it is deleted', async () => {
  expect(await decoys.status()).toMatchObject({ pending: true, restorableCount: 0 });
  expect(await publish()).toBe(true);
  expect(await publish()).toBe(false);
  expect(await decoys.status()).toEqual({ switchedOn: true, pending: false, restorableCount: 0 });
  const [decoy] = registry.all;
  await registry.remove('decoy');
  // The wallet has left the registry but `remove` hasn't run yet, so nothing is held here and both
  // fingerprints can be restored.
  expect((await decoys.restorable(new Set([fingerprint, 'fp1:other']))).size).toBe(2);
  await decoys.remove(decoy ? [decoy] : []);
  // Once its removal is noted, the deleted decoy is no longer offered for restoring.
  expect([await decoys.restorable(new Set([fingerprint])), changes]).toEqual([none, 1]);
  expect((await decoys.plan(keysets)).removals).toEqual(new Set([fingerprint]));
  // The removal alone makes the plan non-empty. Publishing it strikes it from the state, so the
  // next run has nothing to do.
  expect(await publish()).toBe(true);
  expect(await publish()).toBe(false);
});

// Both cases empty the list of decoys in the backup. The removal must still be noted, which works
// because the coverage keeps the fingerprint.
test.each([
  ['has lost it', () => decoys.sawBackup({ held: none, removed: none })],
  ['is off', () => decoys.clearLocal()],
])('one that is deleted while the backup %s is taken out of backups that come back', async (_, happen) => {
  await publish();
  await happen();
  // Read before the wallet is removed, because `remove` needs its id afterwards.
  const wallets = registry.all;
  await registry.remove('decoy');
  await decoys.remove(wallets);
  expect((await decoys.plan(keysets)).removals).toEqual(new Set([fingerprint]));
});

test('one that is deleted after a broken off capture stays out of the backup', async () => {
  // Puts a phrase in the outbox without a coverage entry, as when the app ended between the two
  // writes of a capture. The plan leaves out phrases that the coverage doesn't know.
  await outbox.put(record, keysets[0], 1);
  const wallets = registry.all;
  await registry.remove('decoy');
  await decoys.remove(wallets);
  expect(await publish()).toBe(false);
});

test('one whose phrase the user took out of the backup is no reason for a backup, until he takes it back', async () => {
  const removed = new Set([fingerprint]);
  expect(await publish({ removed })).toBe(true);
  expect(await publish({ removed })).toBe(false);
  // The second run sealed nothing, as the first had marked the decoy as skipped. That mark doesn't
  // call `onChanged` either.
  expect([captures, changes, (await decoys.status()).pending]).toEqual([1, 0, false]);
  // The phrase is no longer among the removed ones, so the decoy is due for capture again.
  await decoys.sawBackup({ held: none, removed: none });
  expect(changes).toBe(1);
  expect(await publish()).toBe(true);
});

test('what another device took away is published again', async () => {
  await publish();
  await decoys.sawBackup({ held: none, removed: none });
  expect([changes, await publish()]).toEqual([1, true]);
  // New keys alone are no reason to publish: the decoy is in the backup and the outbox is empty.
  keysets = [AccountKeyset.generate('ks_2', 1, secureRandom)];
  expect(await publish()).toBe(false);
});

test('a phrase that nothing opens any more is sealed anew', async () => {
  await decoys.captureMissing(keysets);
  keysets = [AccountKeyset.generate('ks_2', 1, secureRandom)];
  // The waiting phrase was sealed for the old keys, so the plan can't open it. The next capture
  // drops it and seals another.
  expect(await decoys.hasPending(keysets)).toBe(false);
  expect(await publish()).toBe(true);
});

test('switched off, the next backup has none; a decoy profile can change nothing of that', async () => {
  await publish();
  profile.isDecoyLoaded = true;
  await decoys.setSwitchedOn(false);
  // The call had no effect, as the decoy profile was loaded.
  expect([decoys.switchedOn, changes]).toEqual([true, 0]);
  profile.isDecoyLoaded = false;
  await decoys.setSwitchedOn(false);
  expect(await decoys.plan(keysets)).toMatchObject({ purge: true, records: [] });
  profile.isDecoyLoaded = true;
  // The purge still waits, but a loaded decoy profile sees an empty plan.
  expect(await decoys.hasPending(keysets)).toBe(false);
  profile.isDecoyLoaded = false;
  // The first run carries out the purge and clears it. While switched off nothing is captured, so
  // the count stays at the 1 from the start.
  expect([await publish(), await publish(), captures]).toEqual([true, false, 1]);
});
