/*
 * Runs the app's real start over stores in memory, so that a test can make a chosen write fail,
 * take what was kept and start the app again over it. `start` fills the stores, resets the locator
 * and runs `init`; `kept` copies the stores for the next `start`. Secrets, files, preferences and
 * databases report to one counter, which gives each write its number. The locator is shared, so a
 * new start replaces the services of the phone before.
 */
import { initDuressService } from '#/features/duress/init_duress_service';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import type { PreferenceEntry } from '#/platform/preferences/preferences_host';
import { FakeSecretStore } from '#/platform/secret_store/fake_secret_store';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import type { WalletLocation, WalletRestore } from '../../wallet/lifecycle_wallet';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';

/** What a phone keeps when the app ends. */
export interface KeptStores {
  readonly secrets: ReadonlyMap<string, string>;
  readonly preferences: ReadonlyMap<string, PreferenceEntry>;
  /** Path to text. */
  readonly files: ReadonlyMap<string, string>;
  readonly databases: ReadonlySet<string>;
}

export const newPhone: KeptStores = {
  secrets: new Map(),
  preferences: new Map(),
  files: new Map(),
  databases: new Set(),
};

/**
 * Only the beginning of the name is compared. An operation that starts with none of these words
 * counts as a write.
 */
const readsOnly = /^(read|contains|keys|exists|info|list|open)/;

/** The app's real services over stores in memory, of which each write can be made to fail. */
export class TestPhone {
  /** Gets the number of each write that changes something, and answers whether it fails. Deletions are writes too. */
  failsAt: (write: number, operation: string) => boolean = () => false;
  /** A secret gets through although its write fails. */
  failsLate = false;
  writes = 0;
  /** What the app does after its first screen. */
  finishStart = async () => {};
  readonly #files = new FakeFileSystem(() => 0);
  readonly #databases = new KnownDatabases();
  readonly #secrets: LateSecretStore;
  readonly #preferences: FakePreferences;

  private constructor({ databases, preferences, secrets }: KeptStores) {
    this.#secrets = new LateSecretStore(secrets);
    this.#preferences = new FakePreferences(preferences);
    this.#databases.paths = new Set(databases);
    // Keys that were ever written. Deleting any other key changes nothing, so it gets no number
    // and cannot fail.
    const written = new Set<string>();
    const fail = (operation: string, key: string) => {
      const changesNothing = operation === 'delete' && !written.has(key);
      if (readsOnly.test(operation) || changesNothing) {
        return null;
      }
      // Noted before the answer is known, so a key whose write was refused still makes its later
      // deletion count.
      written.add(key);
      return this.#nextFailure(operation);
    };
    // What an earlier start left can be deleted for real, so those deletions must count. The kept
    // files are written by `start`, after these hooks are set.
    for (const key of [...secrets.keys(), ...databases]) {
      written.add(key);
    }
    // With `failsLate` the store hears of no error and saves the value; the error waits in
    // `lateError` until `write` throws it. Each operation sets it anew, so an old error does not
    // linger.
    this.#secrets.fail = (operation, key) => {
      const error = fail(operation, key);
      this.#secrets.lateError = this.failsLate ? error : null;
      return this.failsLate ? null : error;
    };
    this.#files.fail = fail;
    this.#databases.fail = fail;
    // There is no look at the operation or key here: each call of this hook takes a number.
    this.#preferences.fail = () => this.#nextFailure('write');
  }

  /** Starts the app over what an earlier one has kept. */
  static async start(kept: KeptStores): Promise<TestPhone> {
    const phone = new TestPhone(kept);
    // The files have to be there before `init` runs. The folder is the path up to its last slash:
    // `/support/a` needs `/support`.
    for (const [path, text] of kept.files) {
      await phone.#files.makeFolder(path.slice(0, path.lastIndexOf('/')));
      await phone.#files.writeText(path, text);
    }
    sl.reset();
    phone.finishStart = await init(
      createFakeDevice({
        secretStore: phone.#secrets,
        preferences: phone.#preferences,
        files: phone.#files,
        databases: phone.#databases,
      }),
    );
    sl.registerOnce(initPageServices);
    sl.registerOnce(initDuressService);
    // The writes above are not counted, so number 1 is the first write after `init`, be it in
    // `finishStart` or later.
    phone.writes = 0;
    return phone;
  }

  /**
   * Failures are switched off first, and stay off for this phone. The maps are copies, which later
   * writes do not change. Only files below `/support` are kept.
   */
  async kept(): Promise<KeptStores> {
    this.failsAt = () => false;
    return {
      secrets: new Map(this.#secrets.secrets),
      preferences: new Map(this.#preferences.saved),
      files: new Map(await this.#readFolder('/support')),
      databases: new Set(this.#databases.paths),
    };
  }

  /**
   * Goes down into folders and gives one flat list of full paths and texts, such as `/support/b/c`
   * for a file `c` in the folder `b`. Empty folders leave no trace.
   */
  async #readFolder(folder: string): Promise<Array<[string, string]>> {
    const entries = await this.#files.list(folder);
    const contents = entries.map(async ({ kind, name }): Promise<Array<[string, string]>> => {
      const path = `${folder}/${name}`;
      return kind === 'folder' ? this.#readFolder(path) : [[path, await this.#files.readText(path)]];
    });
    return (await Promise.all(contents)).flat();
  }

  /**
   * Counts before it asks: `failsAt = (write) => write === 3` lets two writes pass and refuses the
   * third.
   */
  #nextFailure(operation: string): Error | null {
    this.writes += 1;
    return this.failsAt(this.writes, operation) ? new Error('the disk refused') : null;
  }
}

/**
 * Saves first and throws afterwards, like a store whose answer got lost although the value
 * arrived.
 */
class LateSecretStore extends FakeSecretStore {
  lateError: Error | null = null;

  override async write(key: string, value: string): Promise<void> {
    await super.write(key, value);
    if (this.lateError) {
      throw this.lateError;
    }
  }
}

/**
 * Remembers which paths were opened and not deleted since, because that is all `KeptStores` holds
 * of databases. Opening takes no number; deleting may.
 */
class KnownDatabases extends FakeDatabases {
  paths = new Set<string>();
  fail: (operation: string, path: string) => Error | null = () => null;

  override open(path: string) {
    this.paths.add(path);
    return super.open(path);
  }

  /**
   * A refused deletion leaves the path in `paths`, so the next start still finds it.
   */
  override async delete(path: string): Promise<void> {
    const error = this.fail('delete', path);
    if (error) {
      throw error;
    }
    this.paths.delete(path);
    await super.delete(path);
  }
}

/** A wallet with a file, as the engines have. */
export class FiledWallet extends FakeLifecycleWallet {
  readonly #path: string;

  /**
   * The address is made from the path, so wallets at different paths can be told apart.
   */
  constructor({ coin, path }: WalletLocation) {
    super(coin);
    this.#path = coin === CoinType.monero ? `${path}.keys` : path;
    this.address = `address of ${path}`;
  }

  /**
   * The file comes first: if its write is refused, the wallet is not generated. The device is
   * looked up at each call, because every start registers a new one.
   */
  override async generate(): Promise<string> {
    await sl.get(deviceToken).files.writeText(this.#path, 'new keys');
    return super.generate();
  }

  override async restore(restore: WalletRestore): Promise<void> {
    await sl.get(deviceToken).files.writeText(this.#path, 'restored keys');
    return super.restore(restore);
  }

  /**
   * Reads only to fail when the file cannot be read, as its text is not used.
   */
  override async open(): Promise<void> {
    await sl.get(deviceToken).files.readText(this.#path);
    return super.open();
  }
}
