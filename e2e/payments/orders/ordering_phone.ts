/*
 * Gives a run a phone whose wallet can be locked, killed, deleted and restored while its screens
 * are in use. Each of these ends the session and builds a new app around a newly made wallet, and
 * waiting code notices by comparing `app`. The path, the preferences and the host outlive an app
 * as far as the event allows: a lock keeps all three, a kill keeps what was saved, and a restore
 * starts with a new path and empty preferences. The history of swaps moves between phones, and
 * over a restore, through the collector of the backup.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { CollectContext } from '#/core/backup/collectors/collect_context';
import { SwapsCollector } from '#/core/backup/collectors/swaps_collector';
import { recordsOf } from '#/core/backup/collectors/testing/test_phone';
import { WalletIdentityMap } from '#/core/backup/seeds/wallet_identity_map';
import { BuildTransfer } from '#/core/payments/build_transfer';
import type { Payment } from '#/core/payments/payment';
import { SendRepositoryImpl } from '#/core/payments/send_repository_impl';
import { SubmitTransfer } from '#/core/payments/submit_transfer';
import { newPayment } from '#/core/payments/testing/new_payment';
import { ProfileId } from '#/core/profile/profile_id';
import { ProfilePreferences } from '#/core/profile/profile_preferences';
import { ScreenSession } from '#/core/session/screen_session';
import { SessionEngineOps } from '#/core/session/session_engine_ops';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import { startKillableApp } from '#/core/wallet/testing/killable_app';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { GetSwapPayoutAddress } from '#/features/swap/domain/use_cases/get_swap_payout_address';
import type { HttpClientFactory } from '#/platform/http/http_client';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import type { PayingWallet, PaymentWorld } from '../payment_world';

const walletId = 'wallet_1';
const patienceMs = 2_000;
/**
 * All phones use the same wallet id and fingerprint, so that records collected on one name the
 * same wallet on another.
 */
const fingerprint = `fp1:${'a'.repeat(64)}`;

/** What the screens of one open wallet are made of. */
export type OpenApp = ReturnType<typeof openApp>;

/** A phone with the wallet of a run. Its app can be killed at any moment. */
export class OrderingPhone {
  readonly #world: PaymentWorld;
  #path: string;
  readonly #host: Awaited<ReturnType<typeof startKillableApp>>;
  #preferences = new FakePreferences();
  #app: OpenApp;

  private constructor(
    readonly name: string,
    world: PaymentWorld,
    path: string,
    host: Awaited<ReturnType<typeof startKillableApp>>,
    wallet: PayingWallet,
  ) {
    this.#world = world;
    this.#path = path;
    this.#host = host;
    // `#begin` reads the world, the preferences and the host, so it has to come last.
    this.#app = this.#begin(wallet);
  }

  /** `phrase`: of the wallet that another phone has already. */
  static async start(name: string, world: PaymentWorld, phrase: string | null) {
    const path = `/support/wallet_${name}`;
    const wallet = world.walletAt(path);
    const known = phrase ?? (await wallet.generate());
    if (phrase !== null) {
      await wallet.restore({ seed: phrase, passphrase: '' });
    }
    await wallet.startSync();
    return { phrase: known, phone: new OrderingPhone(name, world, path, await startKillableApp(), wallet) };
  }

  get app(): OpenApp {
    return this.#app;
  }

  get wallet(): PayingWallet {
    return this.#app.wallet;
  }

  async lock(): Promise<void> {
    const { sessions } = this.#app;
    sessions.lock();
    // Closing may hang while the world is broken, so after 2 seconds the wallet is opened again
    // anyway.
    await Promise.race([sessions.pendingCloses, wait(patienceMs)]);
    await this.#open();
  }

  /** After `world.kill()`. What the app still does reaches nothing, and only what was stored by then is there. */
  async reopenKilled(): Promise<void> {
    // The new preferences start from what was saved at this moment. They are a separate object, so
    // what the old app writes later doesn't get into them.
    this.#preferences = new FakePreferences(this.#preferences.saved);
    const { sessions } = this.#app;
    await this.#host.kill();
    sessions.lock();
    await this.#open();
  }

  /** They delete the wallet, and get it back from a backup. What it knew of its payments is gone. */
  async restoreWallet(seed: string): Promise<void> {
    // The backup has to be taken first, while `app` still has the history of the old wallet.
    const backup = await collectorOf(this).collect(contextOf());
    const { sessions } = this.#app;
    sessions.lock();
    await Promise.race([sessions.pendingCloses, wait(patienceMs)]);
    // Each restore gets a path of its own, so it never meets the files of the wallet before:
    // `/support/wallet_first` becomes `/support/wallet_first_again`, and the next time `_again` is
    // added once more.
    const path = `${this.#path}_again`;
    const wallet = this.#world.walletAt(path);
    try {
      await wallet.restore({ seed, passphrase: '' });
    } catch (error) {
      await this.#open(); // As if they had found no connection before they deleted it.
      throw error;
    }
    // Path and preferences change only after the restore has worked. Until then `#open` can still
    // bring back the old wallet with its history.
    this.#preferences = new FakePreferences();
    this.#path = path;
    await wallet.startSync();
    this.#app = this.#begin(wallet);
    // The collector writes to the history of the current app, so the new app has to be in place
    // before the backup is applied.
    await collectorOf(this).apply(recordsOf(Object.fromEntries(backup)), contextOf());
  }

  /** What is written then still shows until the end of the app. */
  setFull(isFull: boolean): void {
    // This holds for the present preferences only. Whoever kills the app has to call it again
    // afterwards.
    this.#preferences.fail = () => (isFull ? new Error('ENOSPC: the disk is full') : null);
  }

  /** As the backup does between two phones of one person. */
  async takeSwapsOf(other: OrderingPhone): Promise<void> {
    const collected = await collectorOf(other).collect(contextOf());
    await collectorOf(this).apply(recordsOf(Object.fromEntries(collected)), contextOf());
  }

  async #open(): Promise<void> {
    const wallet = this.#world.walletAt(this.#path);
    await wallet.open();
    await wallet.startSync();
    this.#app = this.#begin(wallet);
  }

  /**
   * Every call makes a new object, even for the same path, and `waitFor` relies on that to see
   * that an app has ended. The http services are read from the host each time, so an app begun
   * after a kill gets those the host has then.
   */
  #begin(wallet: PayingWallet): OpenApp {
    return openApp(wallet, this.#preferences, this.#host.services.http, this.#world);
  }
}

/**
 * Everything here shares one session manager and one store, so locking the sessions reaches the
 * repository and the screens alike.
 */
function openApp(
  wallet: PayingWallet,
  store: FakePreferences,
  http: HttpClientFactory,
  { clock }: PaymentWorld,
) {
  const preferences = new ProfilePreferences(store, () => ProfileId.real);
  const sessions = new WalletSessionManager();
  sessions.begin(walletId, wallet, { unlockedWith: 'pin' });
  const repository = new SendRepositoryImpl(new SessionEngineOps(sessions));
  return {
    walletId,
    wallet,
    preferences,
    sessions,
    http,
    clock,
    history: new SwapHistoryStore(preferences),
    repository,
    getBalances: new GetBalances(wallet, new AssetRegistry(preferences)),
    getPayoutAddress: new GetSwapPayoutAddress(wallet),
    buildTransfer: new BuildTransfer(),
    submitTransfer: new SubmitTransfer(repository),
    /** For one screen. */
    newScreen(): { readonly session: ScreenSession; readonly payment: Payment } {
      // The screen and its payment get the same session, and each call makes a new pair.
      const session = new ScreenSession(walletId, wallet, sessions);
      return { session, payment: newPayment(sessions, { preferences, session }) };
    },
  };
}

const contextOf = () =>
  new CollectContext(
    new WalletIdentityMap([{ localId: walletId, fingerprint, coin: 'zano', addresses: new Set() }]),
  );

function collectorOf({ app }: OrderingPhone): SwapsCollector {
  return new SwapsCollector(app.history, { byId: () => null });
}
