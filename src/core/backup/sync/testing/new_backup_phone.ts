/*
 * Simulates a phone that runs the backup service on fake platform parts. Disk, secrets,
 * preferences, contacts, phrases and clock are made once and outlive a restart, while `start`
 * builds the stores and the service anew over them. Disk, secrets and account are reached through
 * the `AppLife` of the current run, so ending that run cuts off its calls and leaves the stored
 * data as it is. A test adds wallets and contacts, uses `service`, and may kill and restart the
 * app in between.
 */
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { FakeSecretStore } from '#/platform/secret_store/fake_secret_store';
import { CoinType } from '../../../coins/coin_type';
import { type SecureRandom, secureRandom } from '../../../crypto/secure_random';
import { WalletRegistry } from '../../../registry/wallet_registry';
import { SecureStorage } from '../../../storage/secure_storage';
import { CollectorSet } from '../../collectors/collector_set';
import type { SectionCollector } from '../../collectors/section_collector';
import { contactsSection } from '../../format/sections/contacts_section';
import type { SeedRecord } from '../../format/seeds/seed_record';
import { BackupKeysetStore } from '../../seeds/backup_keyset_store';
import { dropUnopenableSeeds } from '../../seeds/drop_unopenable_seeds';
import { SeedCaptured, type SeedCaptureResult } from '../../seeds/seed_capture_result';
import { SeedCoverage } from '../../seeds/seed_coverage';
import { SeedCoverageStore } from '../../seeds/seed_coverage_store';
import { SeedOutbox } from '../../seeds/seed_outbox';
import type { BackupGenerationStore } from '../../transport/backup_generation_store';
import { BaselineKeeper } from '../baseline_keeper';
import type { CloudBackupParts } from '../cloud_backup_parts';
import { CloudBackupService } from '../cloud_backup_service';
import { GenerationIndex } from '../generation_index';
import { LostSections } from '../lost_sections';
import { SyncStateStore } from '../sync_state_store';
import { AppLife } from './app_life';
import { MemoryCollector } from './memory_collector';

const folder = '/support/cloud_backup';

interface PhoneOptions {
  readonly random?: SecureRandom;
  /** Beside the address book. */
  readonly stores?: readonly SectionCollector[];
}

/** A phone with contacts and wallets whose phrases are at hand. `account` is the cloud's. */
export function newBackupPhone(
  account: BackupGenerationStore,
  name: string,
  { random = secureRandom, stores = [] }: PhoneOptions = {},
) {
  const clock = new FakeClock();
  const preferences = new FakePreferences();
  const disk = new FakeFileSystem(() => clock.now());
  const secrets = new FakeSecretStore();
  const contacts = new Map<string, Readonly<Record<string, unknown>>>();
  const phrases = new Map<string, SeedRecord>();
  // An object and not a plain value: `decoyLoaded` reads it at each call, so a test can switch it
  // while the app runs.
  const profile = { isDecoyLoaded: false };
  /** The wallets whose phrases were read. */
  const read: string[] = [];
  const renamedDecoys: string[] = [];
  // Replaced by each `start`. `killAfter` looks it up when called, so it counts the calls of the
  // run that is current then.
  let life = new AppLife();

  /** The app begins anew: only what is stored is left. */
  function start() {
    // Has to come before the guards below, which bind to the life that is set here.
    life = new AppLife();
    const files = life.guard(disk);
    const store = life.guard(account);
    const storage = new SecureStorage({ clock, secretStore: life.guard(secrets) });
    // The preferences are not guarded, so calls to them don't use up the count given to
    // `killAfter`.
    const registry = new WalletRegistry(preferences);
    const keysets = new BackupKeysetStore(storage);
    const coverage = new SeedCoverageStore(files, folder);
    const outbox = new SeedOutbox({ files, folder, random, prepare: async () => {} });
    const contactsCollector = new MemoryCollector(contactsSection, contacts);
    const collectors = new CollectorSet([contactsCollector, ...stores]);
    // Takes the phrases from the `phrases` map, but writes to the real outbox and coverage stores,
    // so the service finds what a capture leaves behind.
    const capture = {
      async captureWallet(walletId: string): Promise<SeedCaptureResult> {
        const record = phrases.get(walletId);
        const keyset = await keysets.read();
        if (!record || !keyset) {
          // Thrown before anything is noted or stored. A wallet can be captured only when its
          // phrase is in `phrases` and a keyset has been stored.
          throw new Error(`nothing to capture of ${walletId}`);
        }
        read.push(walletId);
        const updatedAtMs = clock.now();
        // The outbox comes before the coverage. If the app ends between the two, a new wallet is
        // not yet marked as captured and the next `captureAll` takes it again. The other way round
        // it would count as captured with nothing in the outbox.
        await outbox.put(record, keyset, updatedAtMs);
        const { coin, fingerprint } = record;
        await coverage.put(
          new SeedCoverage({ key: walletId, coin, state: 'captured', fingerprint, updatedAtMs }),
        );
        return new SeedCaptured({ record, verified: true });
      },
      async captureAll({ force = false } = {}) {
        const results = new Map<string, SeedCaptureResult>();
        for (const { id } of registry.all) {
          const state = (await coverage.forWallet(id))?.state ?? 'notCaptured';
          // A wallet without coverage counts as "notCaptured" and is taken. One that is "captured"
          // is taken again only with `force`, and a "skipped" one not even then.
          if (state !== 'skipped' && (force || state === 'notCaptured')) {
            results.set(id, await capture.captureWallet(id));
          }
        }
        return results;
      },
      async dropUnopenable() {
        await dropUnopenableSeeds({ coverage, outbox }, await keysets.readAll(), clock.now());
      },
      async disenrolLocally() {
        // The keyset goes last, so an app that ends midway still has it beside whatever is left of
        // the outbox.
        await outbox.clear();
        await coverage.forgetEnrolment(clock.now());
        await keysets.delete();
      },
    };
    const parts = {
      store,
      keysets,
      coverage,
      outbox,
      registry,
      collectors,
      capture,
      clock,
      random,
      states: new SyncStateStore(files, folder, () => `dev_${name}`),
      index: new GenerationIndex(files, folder),
      baselines: new BaselineKeeper({ files, folder, losses: new LostSections(preferences, collectors) }),
      decoys: null,
      async renameDecoysOf({ displayName }, newName) {
        renamedDecoys.push(`${displayName} → ${newName}`);
      },
      decoyLoaded: () => profile.isDecoyLoaded,
    } satisfies CloudBackupParts;
    // The collector is handed out as well, so that a test can set its `onRead` and `onWritten`.
    return { ...parts, contactsCollector, service: new CloudBackupService(parts) };
  }

  return {
    clock,
    files: disk,
    contacts,
    phrases,
    preferences,
    profile,
    read,
    renamedDecoys,
    app: start(),
    /** Ends the app in the middle of that many calls to the device or the cloud. Resolves when it has ended. */
    killAfter: (calls: number) => life.endAfter(calls),
    // Ending the old life with zero calls left means that whatever the old run still asks of disk,
    // secrets or account never settles, so it can't write under the new run. It sets `this.app`,
    // so it has to be called on the phone itself.
    restart() {
      void life.endAfter(0);
      this.app = start();
    },
    // Looked up each time: a service kept from before a restart belongs to the ended run.
    get service() {
      return this.app.service;
    },
    // The default id suits one wallet per coin: a record of "zano" gets "zano_1". A second one of
    // that coin needs an id of its own, or it replaces the phrase of the first.
    async addWallet(record: SeedRecord, id = `${record.coin}_1`) {
      phrases.set(id, record);
      const { displayName, expectedAddress: receiveAddress } = record;
      const coin = CoinType[record.coin];
      await this.app.registry.add({ id, coin, displayName, receiveAddress, createdAt: 1 });
    },
    /** The user types a contact. */
    write(id: string, contactName: string) {
      // Goes straight into the map that the collector reads. The service is not told of it.
      contacts.set(id, contactNamed(contactName));
    },
    /** What the address book shows. */
    get names(): Readonly<Record<string, unknown>> {
      return Object.fromEntries([...contacts].sort().map(([id, data]) => [id, data.name]));
    },
  };
}

export type BackupPhone = ReturnType<typeof newBackupPhone>;

/**
 * The times are fixed, so typing the same name again gives equal data and not a change.
 */
function contactNamed(name: string) {
  return { name, address: 'somewhere', alias: '', coin: 'zano', createdAtMs: 1, updatedAtMs: 1 };
}
