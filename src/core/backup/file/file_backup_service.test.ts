/*
 * Tests how a backup file is made on one phone and restored on another. `newPhone` builds a
 * `FileBackupService` around contacts and preferences in memory and a seed reader that can be made
 * to fail or to interrupt. In the restore tests, the bytes of the file are all that passes from
 * one phone to the other.
 */
import { expect, test, vi } from 'vitest';
import { CoinType } from '../../coins/coin_type';
import { ProfileId } from '../../profile/profile_id';
import { CollectorSet } from '../collectors/collector_set';
import { contactsSection } from '../format/sections/contacts_section';
import { preferencesSection } from '../format/sections/preferences_section';
import { seedRecord } from '../format/testing/seed_texts';
import { newRestoreLife } from '../restore/testing/new_restore_life';
import { SeedCaptured, SeedCaptureFailed, type SeedCaptureResult } from '../seeds/seed_capture_result';
import { MemoryCollector } from '../sync/testing/memory_collector';
import {
  FileBackupExported,
  FileBackupIncomplete,
  FileBackupInterrupted,
  FileBackupNothingToBackUp,
} from './file_backup_results';
import { backupFileName, FileBackupService } from './file_backup_service';
import { FileRestoreSource } from './file_restore_source';

const password = 'correct horse';
const { bitcoin, ethereum, zano } = CoinType;
const busy = new SeedCaptureFailed({ message: 'busy', transient: true });

/**
 * A phone with one wallet for each coin, none of them confirmed as backed up. Seeds are made from
 * the name of the coin, so two phones with the same coin hold the same wallet.
 */
async function newPhone(...coins: readonly CoinType[]) {
  const life = newRestoreLife();
  const { device, profile, registry, session } = life;
  for (const coin of coins) {
    // The address comes from the same seed text that the reader below uses for this coin, so
    // wallet and phrase belong together.
    await registry.add({
      id: `${coin.name}_1`,
      coin,
      displayName: coin.displayName,
      createdAt: 2,
      receiveAddress: seedRecord(`<${coin.name}>`).expectedAddress,
      backupConfirmed: false,
    });
  }
  const contacts = new MemoryCollector(contactsSection, new Map());
  const preferences = new MemoryCollector(preferencesSection, new Map());
  // Looked up at each read, so a test can add coins between two exports.
  const unreadable = new Set<CoinType>();
  // An object, so that a test can replace `onRead` after the service has been built.
  const hooks = { onRead: () => {} };
  const changes: string[] = [];
  const service = new FileBackupService({
    ...life,
    ...device,
    profile,
    session,
    collectors: new CollectorSet([contacts, preferences]),
    onLocalChange: (reason) => changes.push(reason),
    seedReader: {
      read: async (wallets) => {
        // Runs in the middle of an export, before it has any phrase: the moment at which tests
        // lock the app or change the profile.
        hooks.onRead();
        const results = new Map<string, SeedCaptureResult>();
        for (const { coin, id } of wallets) {
          const record = seedRecord(`<${coin.name}>`);
          results.set(id, unreadable.has(coin) ? busy : new SeedCaptured({ record, verified: true }));
        }
        return results;
      },
    },
  });
  // For tests that need a file: any other result fails the test and shows itself as text.
  const exported = async () => {
    const result = await service.export(password);
    return result instanceof FileBackupExported ? result : expect.fail(String(result));
  };
  const restore = async (bytes: Uint8Array) => {
    const source = new FileRestoreSource(service, await service.open(bytes, password));
    const plan = await source.plan();
    return source.run({ plan, pin: '111111', onProgress: () => {}, shouldStop: () => false });
  };
  return { ...life, changes, contacts, exported, hooks, preferences, restore, service, unreadable };
}

const contact = (name: string) => ({
  coin: 'zano',
  name,
  alias: 'zoe',
  address: '',
  createdAtMs: 1,
  updatedAtMs: 1,
});
const dark = { type: 'string', value: 'dark' };

test('one file brings wallets and data to a new phone, and nothing that another one has is replaced', async () => {
  const old = await newPhone(zano, ethereum);
  // The second record lacks the fields of a contact and doesn't arrive. That leaves one contact
  // and one preference, hence the 2 in `recordsApplied` below.
  old.contacts.records.set('c-1', contact('Zoe')).set('c-2', { name: 'refused' });
  old.preferences.records.set('theme', dark);
  const { bytes, receipt } = await old.exported();
  // The export alone confirms nothing; `markSaved` does.
  expect(old.registry.all.some(({ backupConfirmed }) => backupConfirmed)).toBe(false);
  await old.service.markSaved(receipt);
  expect(old.registry.all.every(({ backupConfirmed }) => backupConfirmed)).toBe(true);

  const fresh = await newPhone();
  // The date can be read without the password.
  expect(await fresh.service.inspect(bytes)).toEqual({ createdAtMs: old.device.clock.now() });
  expect(await fresh.restore(bytes)).toMatchObject({ adoption: { recordsApplied: 2 }, alreadyHere: [] });
  expect(fresh.registry.all.map(({ coin }) => coin)).toEqual([zano, ethereum]);
  expect(fresh.contacts.records).toEqual(new Map([['c-1', contact('Zoe')]]));
  expect(fresh.changes).toEqual(['file_restore']);

  // Both wallets are already here. The contact with the same id keeps its own name, while the
  // theme, which was missing, is added.
  const used = await newPhone(zano, ethereum);
  used.contacts.records.set('c-1', contact('My Zoe'));
  const report = await used.restore(bytes);
  expect(report.alreadyHere).toEqual(['zano_1', 'ethereum_1']);
  expect(used.contacts.records.get('c-1')).toEqual(contact('My Zoe'));
  expect(used.preferences.records.get('theme')).toEqual(dark);
  // No wallet was added, and no change is reported, although the theme was written.
  expect(used.changes).toEqual([]);
});

test('data that could not be written is told, and keeps nothing else back', async () => {
  const old = await newPhone(zano);
  old.contacts.records.set('c-1', contact('Zoe'));
  old.preferences.records.set('theme', dark);
  const { bytes } = await old.exported();
  const fresh = await newPhone();
  // Replaces `set` on this one map, so that contacts fail while preferences can still be written.
  const write = vi.spyOn(fresh.contacts.records, 'set').mockImplementation(() => {
    throw new Error('the disk is full');
  });
  expect(await fresh.restore(bytes)).toMatchObject({
    adoption: null,
    adoptionError: 'sections not restored: contacts',
  });
  expect(fresh.preferences.records.size).toBe(1);
  write.mockRestore();
  // The same file can be restored again. The theme is there by now, so only the contact counts.
  expect(await fresh.restore(bytes)).toMatchObject({ adoption: { recordsApplied: 1 } });
});

test('wallets that cannot be read now are named, and left out only on request', async () => {
  const phone = await newPhone(zano, bitcoin);
  phone.unreadable.add(zano);
  const result = await phone.service.export(password);
  expect(result).toMatchObject({ unreadable: [{ id: 'zano_1' }], readable: 1 });
  // Zano is still unreadable here, so the receipt names Bitcoin alone.
  const others = result instanceof FileBackupIncomplete ? await result.proceed() : null;
  expect(others).toMatchObject({ receipt: { walletIds: ['bitcoin_1'] } });
  // Now neither wallet can be read. The result is still `FileBackupIncomplete`, and only going on
  // shows that nothing is left to save.
  phone.unreadable.add(bitcoin);
  const none = await phone.service.export(password);
  expect(none).toMatchObject({ readable: 0 });
  expect(none instanceof FileBackupIncomplete && (await none.proceed())).toBeInstanceOf(
    FileBackupNothingToBackUp,
  );
  // Without wallets there is nothing to ask about, so the answer comes at once.
  expect(await (await newPhone()).service.export(password)).toBeInstanceOf(FileBackupNothingToBackUp);
});

test.each(['lock', 'beginChange', 'publish'] as const)('no file is made after a %s', async (event) => {
  const phone = await newPhone(zano);
  // This export has to succeed before the hook is set: its receipt belongs to the profile as it
  // was before the event.
  const { receipt } = await phone.exported();
  phone.hooks.onRead = () => (event === 'lock' ? phone.session.lock() : phone.profile[event]());
  expect(await phone.service.export(password)).toBeInstanceOf(FileBackupInterrupted);
  // The receipt carries the generation of its profile. After `beginChange` or `publish` it no
  // longer fits, and the wallet stays unconfirmed.
  await phone.service.markSaved(receipt);
  // The wallets are still those of the same profile when the app has only locked.
  expect(phone.registry.all[0]?.backupConfirmed).toBe(event === 'lock');
});

test('the file of a decoy names no later time than its date, and a real wallet keeps what it has', async () => {
  const seedsIn = async (profileId: ProfileId) => {
    const phone = await newPhone(CoinType.monero, bitcoin);
    // Set before the export, which treats the wallets according to the profile they belong to.
    phone.profile.id = profileId;
    const { bytes } = await phone.exported();
    const { plan } = await phone.service.open(bytes, password);
    return plan.offeredSeeds.map(({ restoreHeight, sourceWalletId }) => [restoreHeight, sourceWalletId]);
  };
  // The real profile keeps what the seed records say: a height for Monero, a source id for
  // Bitcoin.
  expect(await seedsIn(ProfileId.real)).toEqual([
    [3_500_000, null],
    [null, 'w-3'],
  ]);
  // Under another id the height falls to 0, so it says nothing of when the wallet was made. The
  // ids here end in the 2 of `createdAt`, not in the 1 of `monero_1`.
  expect(await seedsIn('0123456789ab')).toEqual([
    [0, 'monero_2'],
    [null, 'bitcoin_2'],
  ]);
});

test('another profile waits for what is under way', async () => {
  const phone = await newPhone(zano);
  let isDone = false;
  // Not awaited yet, so that the export is still under way when `idle` is called. If `idle`
  // resolved too early, `isDone` would still be false.
  const work = phone.exported().then(() => {
    isDone = true;
  });
  await phone.service.idle();
  expect(isDone).toBe(true);
  await work;
});

test('the name of a file sorts by its date', () => {
  // Months count from 0, so 2 is March. The time is local and a minute before midnight: west of
  // Greenwich, a name made from UTC would already say 03-04.
  expect(backupFileName(new Date(2025, 2, 3, 23, 59).getTime())).toBe(
    'RivevirOvuvor-Backup-2025-03-03.twbackup',
  );
});
