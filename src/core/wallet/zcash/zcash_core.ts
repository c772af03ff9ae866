import type { ZcashEngineServerInfo } from '#/platform/engines/zcash_calls';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';
import { NetworkException, WalletException } from '../../error/exceptions';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import { answerWithin } from '../engine/answer_within';
import { askEngine, complaintOf } from './ask_engine';
import type { ZcashDerivedAccount } from './keys/derive_zcash_account';
import { zcashAccountJob } from './keys/zcash_account_job';
import type { SaplingParams } from './sapling_params';
import type { ZcashApi } from './zcash_api';
import type { ZcashEngines } from './zcash_engines';
import { ZcashSession } from './zcash_session';

/** What the engine may take beyond the time that it was given. */
const graceMs = 1_000;
const openingLimitMs = 120_000;

/** The account that a wallet's key file describes. */
export class ZcashAccountSpec extends Value<{
  readonly mnemonic: string;
  readonly passphrase: string;
  readonly accountIndex: number;
  readonly birthday: number;
}> {
  static override readonly secretFields = ['mnemonic', 'passphrase'];

  override toString(): string {
    return `ZcashAccountSpec(accountIndex: ${this.accountIndex}, birthday: ${this.birthday})`;
  }
}

export interface ZcashDatabase {
  readonly path: string;
  readonly password: string;
  readonly serverUrl: string;
}

/** The database is beyond use, or another account's. Scanning the chain again makes a new one. */
export class ZcashDatabaseRefused extends WalletException {}

/** What the Zcash wallets of the app share. */
export class ZcashCore {
  readonly #engines: ZcashEngines;
  readonly #jobs: BackgroundJobs;

  constructor(
    engines: ZcashEngines,
    jobs: BackgroundJobs,
    readonly saplingParams: SaplingParams,
  ) {
    this.#engines = engines;
    this.#jobs = jobs;
  }

  warmUp(): void {
    this.#engines.warmUp();
  }

  async serverInfo(url: string, { timeout }: { readonly timeout: number }): Promise<ZcashEngineServerInfo> {
    const api = await this.#engines.any();
    return askEngine(
      answerWithin(api.call('serverInfo', url, Math.max(1, Math.trunc(timeout / 1000))), timeout + graceMs),
      (complaint) => new NetworkException(`lightwalletd ${nodeHost(url)}: ${complaint}`),
    );
  }

  async deriveAccount({
    accountIndex,
    mnemonic,
    passphrase,
  }: ZcashAccountSpec): Promise<ZcashDerivedAccount> {
    return this.#jobs.run(zcashAccountJob, { accountIndex, mnemonic, passphrase });
  }

  /** Opens the account in its database, which is made when there is none. */
  async openSession(spec: ZcashAccountSpec, database: ZcashDatabase): Promise<ZcashSession> {
    const [api, derived] = await this.#startFor(database.path, this.deriveAccount(spec));
    try {
      await this.#openDatabase(api, database);
      return await answerWithin(this.#openAccount(api, spec, derived, database), openingLimitMs);
    } catch (error) {
      await api.stop();
      throw error instanceof WalletException
        ? error
        : new WalletException(`Zcash account could not be opened: ${complaintOf(error)}`);
    }
  }

  async #startFor<T>(path: string, derived: Promise<T>): Promise<readonly [ZcashApi, T]> {
    const starting = this.#engines.start(path);
    try {
      return await Promise.all([starting, derived]);
    } catch (error) {
      await starting.then((api) => api.stop()).catch(() => {});
      throw error;
    }
  }

  async #openDatabase(api: ZcashApi, { password, path, serverUrl }: ZcashDatabase): Promise<void> {
    const failure = (complaint: string) => `Zcash database could not be opened: ${complaint}`;
    const open = async () => {
      await api.call('setServer', serverUrl);
      return api.call('openDatabase', path, password);
    };
    const opening = await askEngine(
      answerWithin(open(), openingLimitMs),
      (complaint) => new WalletException(failure(complaint)),
    );
    if (opening !== 'opened') {
      throw new ZcashDatabaseRefused(failure(opening));
    }
  }

  async #openAccount(
    api: ZcashApi,
    { accountIndex, birthday, mnemonic, passphrase }: ZcashAccountSpec,
    { unifiedAddress, viewingKey }: ZcashDerivedAccount,
    { serverUrl }: ZcashDatabase,
  ): Promise<ZcashSession> {
    const [known] = await api.call('accounts');
    const account =
      known?.id ??
      (await api.call('createAccount', {
        name: 'Rivevir Ovuvor',
        phrase: mnemonic,
        passphrase,
        accountIndex,
        birthHeight: birthday,
      }));
    if (!known) {
      AppLogger.i(`Zcash: created account ${account} (birthday ${birthday})`);
    }
    await api.call('selectAccount', account);
    if ((await api.call('viewingKey')) !== viewingKey) {
      throw new ZcashDatabaseRefused('Zcash database account does not match the wallet keystore');
    }
    const session = new ZcashSession({
      api,
      account,
      birthday: known?.birthHeight ?? birthday,
      serverUrl,
      unifiedAddress,
      isPractice: await api.call('isPractice'),
    });
    // Of an app that was killed during a review.
    await session
      .releaseNoteLocks()
      .catch((error) => AppLogger.w(`Zcash: could not release note locks at opening: ${error}`));
    return session;
  }
}

export const zcashCoreToken = token<ZcashCore>('ZcashCore');
