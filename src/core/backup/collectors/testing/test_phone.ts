/*
 * Wires the backup collectors to a full set of stores on one fake device, and gives tests short
 * ways to read, apply and back up a section by its name. The constructor sets up stores,
 * collectors and context without registering a wallet; `start` then adds the two wallets, so a
 * test that needs them in the registry begins there. Calls for one section pass through the lookup
 * in `collector`, and what they get to know about wallets comes from the one shared `context`.
 * Records made by `recordsOf` stand for what another device wrote.
 */
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { AssetOrderService } from '../../../assets/asset_order_service';
import { AssetRegistry } from '../../../assets/asset_registry';
import { AssetVisibilityService } from '../../../assets/asset_visibility_service';
import { UserTokenStore } from '../../../assets/user_token_store';
import { BrowserBookmarkStores } from '../../../browser/browser_bookmark_stores';
import { CoinType } from '../../../coins/coin_type';
import { ContactsFile } from '../../../contacts/contacts_file';
import { ContactsLocalDataSource } from '../../../contacts/contacts_local_data_source';
import { AppDatabase } from '../../../database/app_database';
import { SentRecipientsDataSource } from '../../../database/sent_recipients_data_source';
import { NetworkInfoImpl } from '../../../network/network_info';
import { NodeSelectionService } from '../../../nodes/node_selection_service';
import { ScriptedNodes } from '../../../nodes/testing/scripted_nodes';
import { NotesLocalDataSource } from '../../../notes/notes_local_data_source';
import { ProfileId } from '../../../profile/profile_id';
import { ProfilePreferences } from '../../../profile/profile_preferences';
import { WalletRegistry } from '../../../registry/wallet_registry';
import { noteLostStore } from '../../../storage/note_lost_store';
import { RestoredData } from '../../../storage/restored_data';
import { SwapHistoryStore } from '../../../swaps/swap_history_store';
import type { JsonObject } from '../../../utils/json_object';
import { BackupPayload } from '../../format/backup_payload';
import { BackupRecord } from '../../format/records/backup_record';
import type { RecordData } from '../../format/records/record_set';
import { RecordSet } from '../../format/records/record_set';
import { RecordVersion } from '../../format/records/record_version';
import { WalletIdentityMap } from '../../seeds/wallet_identity_map';
import { CollectContext } from '../collect_context';
import { CollectorSet } from '../collector_set';
import type { ImportReport } from '../import_report';
import type { SectionCollector } from '../section_collector';

/**
 * The same on each phone, while the local wallet ids contain the phone's name. A record from one
 * phone can therefore find its wallet on another one only by this fingerprint.
 */
export const zanoWallet = `fp1:${'a'.repeat(64)}`;
export const monero = `fp1:${'b'.repeat(64)}`;

/** Where the Zano wallet is paid. */
export const zanoAddress = 'Zx1';

/**
 * The same on each phone. Two phones stay apart because each gets a fake device of its own unless
 * one is passed in.
 */
export const contactsPath = '/support/contacts.json';

/** All stores of one device, which has a Zano and a Monero wallet under ids of its own. */
export class TestPhone {
  readonly preferences: ProfilePreferences;
  readonly registry: WalletRegistry;
  readonly database: AppDatabase;
  readonly contacts: ContactsLocalDataSource;
  readonly notes: NotesLocalDataSource;
  readonly recipients: SentRecipientsDataSource;
  readonly nodes: NodeSelectionService;
  readonly tokens: UserTokenStore;
  readonly visibility: AssetVisibilityService;
  readonly orders: AssetOrderService;
  readonly swaps: SwapHistoryStore;
  readonly bookmarks: BrowserBookmarkStores;
  /**
   * Set by an initialiser, so it exists before the constructor body runs and is among the fields
   * handed to the collectors.
   */
  readonly restored = new RestoredData();
  readonly collectors: CollectorSet;
  readonly context: CollectContext;

  /** Takes a device again as the app does at its next start. */
  constructor(
    readonly name: string,
    readonly device: FakeDevice = createFakeDevice(),
  ) {
    // Fixed to the real profile: no test can switch the profile through this class.
    this.preferences = new ProfilePreferences(device.preferences, () => ProfileId.real);
    const { preferences } = this;
    this.registry = new WalletRegistry(preferences);
    this.database = new AppDatabase(
      device.databases,
      async () => '/databases/app.db',
      () => {},
      () => preferences,
    );
    // Gets a function that makes the file, not the file itself, so the constructor needn't wait
    // for the path.
    this.contacts = new ContactsLocalDataSource(
      () =>
        new ContactsFile(
          device.files,
          async () => contactsPath,
          preferences,
          () => {},
        ),
    );
    this.notes = new NotesLocalDataSource(this.database);
    this.recipients = new SentRecipientsDataSource(this.database);
    // Nothing here reaches a network: the probe belongs to a script that isn't kept, so tests
    // can't change its answers, and the reconnector just answers true.
    this.nodes = new NodeSelectionService({
      preferences,
      probe: new ScriptedNodes().probe,
      networkInfo: new NetworkInfoImpl(device.connectivity),
      reconnector: { reconnect: async () => true },
    });
    this.tokens = new UserTokenStore(preferences, () => noteLostStore(preferences, 'preferences'));
    this.visibility = new AssetVisibilityService(preferences);
    this.orders = new AssetOrderService(preferences);
    this.swaps = new SwapHistoryStore(preferences);
    this.bookmarks = new BrowserBookmarkStores(preferences);
    // The spread copies the fields assigned so far, so each store that a collector needs must be
    // set above this line. Getters and methods of the class, such as `walletId`, aren't copied.
    // The asset registry isn't a field and is therefore added by hand.
    this.collectors = CollectorSet.fromStores({ ...this, assets: new AssetRegistry(preferences) });
    // Written by hand, so no seed is needed to know a wallet's fingerprint. The local ids must
    // equal those that `start` registers: for a phone named `a` they are `a_zano` and `a_monero`.
    this.context = new CollectContext(
      new WalletIdentityMap([
        {
          localId: this.walletId,
          fingerprint: zanoWallet,
          coin: 'zano',
          addresses: new Set([zanoAddress]),
        },
        { localId: `${name}_monero`, fingerprint: monero, coin: 'monero', addresses: new Set() },
      ]),
    );
  }

  /**
   * Takes a new device each time. To test a restart, pass the old phone's `device` to the
   * constructor with the same name; another name would give wallet ids that don't match the stored
   * ones.
   */
  static async start(name: string): Promise<TestPhone> {
    const phone = new TestPhone(name);
    for (const [id, coin] of [
      [phone.walletId, CoinType.zano],
      [`${name}_monero`, CoinType.monero],
    ] as const) {
      // One after the other, so that the Zano wallet is added first on each phone.
      await phone.registry.add({ id, coin, displayName: id, createdAt: 1 });
    }
    return phone;
  }

  /** Of the Zano wallet. */
  get walletId(): string {
    return `${this.name}_zano`;
  }

  /**
   * An unknown name throws, so a misspelt section fails the test instead of looking like an empty
   * one.
   */
  collector(section: string): SectionCollector {
    const found = this.collectors.collectors.find(({ codec }) => codec.name === section);
    if (!found) {
      throw new RangeError(section);
    }
    return found;
  }

  /**
   * The context is the same for all calls, so what a collector adds to its
   * `walletsWithoutFingerprint` isn't reset in between.
   */
  collect(section: string): Promise<RecordData> {
    return this.collector(section).collect(this.context);
  }

  /** Null for a tombstone. `collected`: what a sync had read before. */
  apply(
    section: string,
    records: Readonly<Record<string, JsonObject | null>>,
    collected?: RecordData,
  ): Promise<ImportReport> {
    // Without an earlier reading the `collected` key is left out altogether, not set to undefined.
    const { identities } = this.context;
    return this.collector(section).apply(
      recordsOf(records),
      collected ? { identities, collected } : { identities },
    );
  }

  /** What it would write into an empty backup. */
  backUp(): Promise<BackupPayload> {
    // The version carries this phone's name, where `recordsOf` uses `other`. Both count 1, so a
    // phone that is itself called `other` would make the two equal.
    return this.collectors.advanceAll(BackupPayload.empty, this.context, new RecordVersion(1, this.name));
  }
}

/**
 * With `{ x: { a: 1 }, y: null }` the set gets two records of the same version, and `y` is a
 * tombstone.
 */
export function recordsOf(records: Readonly<Record<string, JsonObject | null>>): RecordSet {
  const version = new RecordVersion(1, 'other');
  return new RecordSet(
    1,
    Object.entries(records).map(([id, data]) => new BackupRecord(id, version, data)),
  );
}
