import type {
  MoneroSending,
  MoneroTxRow,
  MoneroTxState,
  MoneroTxStates,
} from '#/platform/engines/monero_calls';
import { HttpFailure } from '#/platform/http/http_client';
import type { BuiltTransaction } from './build_payment';
import type { DaemonPost } from './daemon_post';
import type { KnownWallet, WalletKeys } from './known_wallet';
import { MoneroDaemon } from './monero_daemon';
import { displacedByBlocks, sendPayment } from './send_payment';
import type { SignedTransaction } from './signed_transaction';
import { WalletThread } from './wallet_thread';

/** One wallet of the engine. Its thread may be busy for seconds, so reads are answered from what it told last. */
export class MoneroWallet {
  readonly #post: DaemonPost = (path, body) => this.#connected().post(path, body);
  /** Loads the library from the start. */
  readonly #newThread: WalletThread;
  #thread: WalletThread | null = null;
  #daemon: MoneroDaemon | null = null;
  /** Ends what waits for the answer to a payment, also at the daemons before. */
  readonly #ending = new AbortController();
  keys: WalletKeys = {
    address: '',
    seed: '',
    watchOnly: false,
    secretViewKey: '',
    publicViewKey: '',
    secretSpendKey: '',
    publicSpendKey: '',
  };
  known: KnownWallet = {
    height: 0,
    refreshFrom: 0,
    synchronized: false,
    balance: 0n,
    unlockedBalance: 0n,
    transfers: [],
    historyHeight: 0,
    displaced: [],
    error: '',
  };

  constructor(onTrouble: (trouble: string) => void) {
    this.#newThread = new WalletThread((news) => this.#learn(news), onTrouble, this.#post);
  }

  /** A wallet that can't be had tells why in `known.error`. */
  async enter(getKeys: (thread: WalletThread) => Promise<WalletKeys>): Promise<void> {
    const thread = this.#newThread;
    try {
      this.keys = await getKeys(thread);
      thread.holdsWallet = true;
      this.#thread = thread;
    } catch (error) {
      await thread.end();
      this.#learn({ error: (error as Error).message });
    }
  }

  /** The thread of a wallet that could be had. */
  get thread(): WalletThread {
    if (!this.#thread) {
      throw new Error('The wallet is not open.');
    }
    return this.#thread;
  }

  get history(): readonly MoneroTxRow[] {
    return this.known.transfers.map(({ height, ...transfer }) => ({
      ...transfer,
      confirmations: height === null ? 0 : Math.max(this.known.height - height, 1),
    }));
  }

  /** `built`: those that this engine has built. */
  async send(
    transactions: readonly SignedTransaction[],
    built: readonly BuiltTransaction[],
    isAgain: boolean,
  ): Promise<MoneroSending> {
    const waiting = transactions.filter(({ hash }) => this.#stateOf(hash).height === null);
    const { accepted, outcome, reason } = await sendPayment(this.#post, waiting, isAgain);
    // Not for each that comes again: a long scan would have to make way for it.
    const isNews = accepted.some((hash) => !this.known.transfers.some((known) => known.hash === hash));
    if (isNews) {
      await this.thread.call(
        'onSent',
        built.filter(({ hash }) => accepted.includes(hash)),
      );
    }
    if (reason.includes('double spend')) {
      await this.thread.call('noteDoubleSpends', await displacedByBlocks(this.#post, waiting));
    }
    return { outcome, reason };
  }

  statesOf(txIds: readonly string[]): MoneroTxStates {
    const { historyHeight, synchronized } = this.known;
    const states = txIds.map((txId) => this.#stateOf(txId));
    return { height: historyHeight, isSynchronized: synchronized, states };
  }

  async connect(address: string): Promise<void> {
    this.#daemon?.close();
    this.#daemon = new MoneroDaemon(address, this.#ending.signal);
    this.#daemon.seek();
    await this.thread.call('connect', address);
  }

  /** 0 without a daemon of the main network that has all its blocks: with fewer, new payments stay unseen. */
  async daemonHeight(): Promise<number> {
    try {
      const info = await this.#daemon?.info();
      return info?.nettype === 'mainnet' && info.synchronized !== false ? info.height : 0;
    } catch {
      // Callers ask again and again, and have nothing to do with the reason.
      return 0;
    }
  }

  async seed(seedOffset: string): Promise<string> {
    const { seed } = this.keys;
    return seedOffset === '' || seed === '' ? seed : this.thread.call('offsetSeed', seed, seedOffset);
  }

  /** Does not wait for what the daemon still owes. */
  async stop(): Promise<void> {
    this.#leaveDaemons();
    await this.#thread?.call('pauseRefresh');
  }

  /** For the last moment of the engine. */
  async save(): Promise<void> {
    await this.stop();
    await this.#thread?.call('store');
  }

  async close(): Promise<void> {
    this.#leaveDaemons();
    await this.#thread?.end();
  }

  #stateOf(txId: string): MoneroTxState {
    const { displaced, transfers } = this.known;
    const transfer = transfers.find(({ hash }) => hash === txId);
    return {
      height: transfer?.height ?? null,
      isThere: transfer !== undefined,
      isDisplaced: displaced.includes(txId),
    };
  }

  #connected(): MoneroDaemon {
    if (!this.#daemon) {
      throw new HttpFailure('connectionError', 'the wallet has no daemon');
    }
    return this.#daemon;
  }

  /** It sends its payments again when it is open again. */
  #leaveDaemons(): void {
    this.#daemon?.close();
    this.#ending.abort(new HttpFailure('cancelled', 'the wallet is closed'));
  }

  #learn(news: Partial<KnownWallet>): void {
    this.known = { ...this.known, ...news };
  }
}
