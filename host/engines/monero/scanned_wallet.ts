import type { MoneroWalletFull } from 'monero-ts';
import { correctedMoneroStart } from '#/core/wallet/estimate_monero_restore_height';
import { Turns } from '#/toolkit/turns';
import { AddressRange } from './address_range';
import { type BuiltPayment, type BuiltTransaction, buildPayment } from './build_payment';
import { nothingNew } from './daemon_answers';
import { blocksPath } from './daemon_paths';
import type { DaemonAnswer, DaemonPost } from './daemon_post';
import { heightNow } from './height_now';
import { KeptCoins } from './kept_coins';
import type { KnownWallet } from './known_wallet';
import type { LibraryRequests } from './library_requests';
import { OwnBlocks } from './own_blocks';
import { readWalletData } from './read_wallet_data';
import type { SignedTransaction } from './signed_transaction';
import { throwWhenBroken } from './throw_when_broken';
import type { WalletFiles } from './wallet_files';
import { WalletHistory } from './wallet_history';

/** How long a wallet that is up to date waits before it looks again. */
const restMs = 10_000;
/** After so many failed scans in a row nobody knows whether there are new blocks. */
const failuresToDoubt = 3;
/** A long scan is saved that often. */
const saveMs = 30_000;
/** The library runs out of memory when the first block to scan is much further ahead of the daemon's chain. */
const longestLead = 100_000;
/** For fewer blocks it does not pay to look for the wallet's own first. */
const longScan = 100;
/** Whatever else is asked can wait until so few are read. */
const shortScan = 10;

interface ScannedWalletParts {
  readonly wallet: MoneroWalletFull;
  /** From a phrase, and not opened again since. */
  readonly isRestored: boolean;
  readonly files: WalletFiles;
  readonly requests: LibraryRequests;
  readonly publish: (news: Partial<KnownWallet>) => void;
  /** For what the wallet can do without, told in words for the log. */
  readonly onTrouble: (trouble: string) => void;
  readonly post: DaemonPost;
}

/**
 * Keeps the library's wallet up to date with its daemon. The library does one thing at a time, and a scan may take
 * hours: it makes way for whatever else is asked, and goes on after it.
 */
export class ScannedWallet {
  readonly #parts: ScannedWalletParts;
  readonly #history: WalletHistory;
  readonly #kept: KeptCoins;
  readonly #addresses: AddressRange;
  readonly #ownBlocks: OwnBlocks;
  readonly #turns = new Turns();
  /** How many want a turn. */
  #waiting = 0;
  #isEnabled = false;
  #refreshing: Promise<void> | null = null;
  #hasNews = false;
  #endRest: () => void = () => {};
  #makeWay: () => void = () => {};
  #blocksAsked = 0;
  #failures = 0;
  #wasCutShort = false;
  #isRescanDue = false;
  /** By hash: what blocks have spent of the coins of payments that the daemon refused. */
  readonly #doubted = new Map<string, readonly string[]>();
  readonly #reread = new Set<string>();
  /** Where the chain ended when the whole of it was last read into the history. Null: it has to be read anew. */
  #readUntil: string | null = null;
  /** The scan that is under way can't make way. */
  #isLast = false;
  #unsavedSince = Date.now();
  /** As the keys file has it. */
  #savedRefreshFrom: number;

  constructor(parts: ScannedWalletParts, savedRefreshFrom: number) {
    this.#parts = parts;
    this.#history = new WalletHistory(parts.wallet);
    this.#kept = new KeptCoins(parts.wallet);
    this.#savedRefreshFrom = savedRefreshFrom;
    const { wallet, requests } = parts;
    this.#addresses = new AddressRange(wallet, requests);
    this.#ownBlocks = new OwnBlocks(parts, this.#addresses);
    requests.onBlocksAsked = () => this.#onBlocksAsked();
    const askDaemon = requests.blocks;
    requests.blocks = (path, request) => this.#answer(path, request, askDaemon);
    requests.knownWaiting = () => this.#history.waiting;
  }

  startRefresh(): void {
    this.#isEnabled = true;
    this.lookAgain();
    this.#refreshing ??= this.#refresh();
  }

  pauseRefresh(): void {
    this.#isEnabled = false;
    this.#endRest();
    this.#makeWay();
  }

  /** Something has happened, so that a refresh needn't rest. */
  lookAgain(): void {
    this.#hasNews = true;
    this.#endRest();
  }

  /** Runs work on the library's wallet while no scan does. */
  async between<T>(work: (wallet: MoneroWalletFull) => Promise<T>): Promise<T> {
    this.#waiting += 1;
    this.#makeWay();
    try {
      return await this.#takeTurn(() => work(this.#parts.wallet));
    } finally {
      this.#waiting -= 1;
    }
  }

  connect(address: string): Promise<void> {
    return this.between(async (wallet) => {
      this.#ownBlocks.end();
      this.#readUntil = null;
      await wallet.setDaemonConnection(`http://${address}`);
      this.#parts.publish({ synchronized: false });
      this.lookAgain();
    });
  }

  setRefreshFrom(height: number): Promise<void> {
    return this.between(async (wallet) => {
      this.#ownBlocks.end();
      this.#readUntil = null;
      await wallet.setRestoreHeight(height);
      this.#parts.publish({ refreshFrom: height });
    });
  }

  rescan(): Promise<void> {
    return this.between(() => this.#beginAnew());
  }

  /** False when it failed; the reason is published. */
  store(): Promise<boolean> {
    return this.between(() => this.#save());
  }

  build(amount: bigint, address: string): Promise<BuiltPayment> {
    return this.between(async (wallet) => {
      // A scan that broke off may have found their coins anew.
      await this.#kept.update(this.#history.transfers);
      return this.#kept.excluding(amount, () => buildPayment(wallet, amount, address));
    });
  }

  /** From now on the coins of these payments are kept back, unless the library knows that they are spent. */
  keep(underWay: readonly SignedTransaction[], givenUp: readonly SignedTransaction[]): Promise<void> {
    return this.between(async () => {
      this.#kept.replace(underWay, givenUp);
      await this.#publishWallet();
    });
  }

  /** Others have coins of payments. The next scan mostly finds that. `displaced`: with those that blocks have spent. */
  noteDoubleSpends(displaced: readonly SignedTransaction[]): void {
    for (const { coins, hash } of displaced.filter((one) => !this.#reread.has(one.hash))) {
      this.#doubted.set(hash, coins);
    }
    this.lookAgain();
  }

  /**
   * The daemon has new transactions of the wallet. By its answer balance and history are those after them. `built`: those
   * that the library has built just now. Others it finds at the daemon.
   */
  onSent(built: readonly BuiltTransaction[]): Promise<void> {
    return this.between(async (wallet) => {
      try {
        for (const { hash, metadata } of built) {
          // It would count the change of one that it has found in a block twice.
          if ((await wallet.getTxs({ hash, isConfirmed: true })).length === 0) {
            await wallet.relayTxs([metadata]);
          }
        }
        await this.#publishWallet();
      } catch (error) {
        throwWhenBroken(error);
        // It changes nothing about the payment.
        this.#parts.publish({ error: (error as Error).message });
      }
      this.lookAgain();
    });
  }

  /** For a wallet that was just opened or made. */
  async publishSaved(): Promise<void> {
    await this.#history.recall();
    await this.#publishWallet();
  }

  /** Needs no daemon. */
  async #publishWallet(news: Partial<KnownWallet> = {}, hasSameBlocks = false): Promise<void> {
    const { wallet, requests, publish } = this.#parts;
    await requests.reading(async () => {
      await this.#history.read({ hasSameBlocks });
      await this.#kept.update(this.#history.transfers);
      const height = await wallet.getHeight();
      publish({
        height,
        historyHeight: height,
        refreshFrom: await wallet.getRestoreHeight(),
        balance: (await wallet.getBalance(0)) + this.#kept.change,
        unlockedBalance: await wallet.getUnlockedBalance(0),
        transfers: this.#history.transfers,
        displaced: this.#kept.displaced,
        ...news,
      });
    });
  }

  #takeTurn<T>(work: () => Promise<T>): Promise<T> {
    return this.#turns.take(async () => {
      try {
        return await work();
      } catch (error) {
        throwWhenBroken(error);
        throw error;
      }
    });
  }

  async #refresh(): Promise<void> {
    while (this.#isEnabled) {
      if (await this.#takeTurn(() => this.#scanOnce())) {
        await this.#rest();
        this.#unsavedSince = Date.now();
      }
    }
    this.#ownBlocks.end();
    this.#refreshing = null;
  }

  /** Whether there is nothing more to do for now. */
  async #scanOnce(): Promise<boolean> {
    if (this.#waiting > 0) {
      return false;
    }
    const { publish } = this.#parts;
    this.#hasNews = false;
    this.#blocksAsked = 0;
    this.#wasCutShort = false;
    const doubted = [...this.#doubted];
    try {
      const isComplete = await this.#readBlocks();
      const end = isComplete ? await this.#chainEnd() : null;
      // Behind one address there can be several daemons, and not the one that told of its last block has sent the blocks.
      const hadNoBlocks = this.#blocksAsked < 2;
      await this.#publishWallet(
        { error: '', ...(this.#blocksAsked > 0 && { synchronized: isComplete }) },
        hadNoBlocks && end !== null && end === this.#readUntil,
      );
      this.#readUntil = end;
      this.#failures = 0;
      await (isComplete && this.#rereadFor(doubted));
    } catch (error) {
      throwWhenBroken(error);
      this.#readUntil = null;
      this.#failures += 1;
      // An earlier daemon has shown blocks that no other knows, and the library gives up no more than a hundred.
      this.#isRescanDue ||= (error as Error).message.includes('reorg exceeds maximum');
      const isDoubtful = this.#failures >= failuresToDoubt;
      publish({ error: (error as Error).message, ...(isDoubtful && { synchronized: false }) });
    }
    if (this.#isSaveDue) {
      await this.#save();
    }
    return !this.#wasCutShort;
  }

  /**
   * The library takes the coins of what it has given up for unspent, whatever has spent them since, and waits for what can't
   * arrive any more. Only then is the whole history read anew, which takes hours in an old wallet.
   */
  async #rereadFor(doubted: readonly (readonly [hash: string, coins: readonly string[]])[]): Promise<void> {
    if (doubted.length === 0) {
      return;
    }
    const { requests, wallet } = this.#parts;
    const unspent = await requests.reading(() => wallet.getOutputs({ isSpent: false }));
    const images = new Set(unspent.map((coin) => coin.getKeyImage().getHex()));
    for (const [hash, coins] of doubted) {
      this.#doubted.delete(hash);
      if (this.#history.waiting.includes(hash) || coins.some((image) => images.has(image))) {
        this.#reread.add(hash);
        await this.#beginAnew();
      }
    }
  }

  /** The next scan reads the whole history. */
  async #beginAnew(): Promise<void> {
    const { publish, wallet } = this.#parts;
    this.#isRescanDue = true;
    this.#readUntil = null;
    publish({ synchronized: false, height: await wallet.getRestoreHeight() });
    this.lookAgain();
  }

  /** Whether it came to the end. */
  async #readBlocks(): Promise<boolean> {
    const { isRestored, wallet, requests } = this.#parts;
    const tip = await requests.daemonHeight();
    const start = await wallet.getRestoreHeight();
    // Blocks beyond it were read from a daemon that knew more than this one.
    const isConfirmed = (await wallet.getHeight()) > start;
    const corrected = isConfirmed ? null : correctedMoneroStart({ start, tip, isSure: true, isRestored });
    if (corrected !== null && (await wallet.isDaemonSynced())) {
      await this.#scanFrom(corrected);
    } else if (start > tip + longestLead) {
      throw new Error('the chain of the daemon ends long before the block to scan from');
    }
    if (this.#isRescanDue) {
      this.#ownBlocks.end();
      await this.#history.forgetWaiting();
    }
    const missing = tip - (await this.#nextHeight());
    if (missing > longScan) {
      await this.#readOwnBlocks();
    }
    if (!this.#wasCutShort) {
      // Of coins that are found without it, it would not know when they are spent.
      this.#ownBlocks.end();
      await (missing > shortScan && this.#sync());
    }
    if (this.#wasCutShort || tip - (await this.#nextHeight()) > shortScan) {
      return false;
    }
    await this.#readLast();
    return true;
  }

  async #readOwnBlocks(): Promise<void> {
    const interruption = new Promise<void>((resolve) => {
      this.#makeWay = () => {
        // Whoever wanted that may not want it any more by the time it is noticed.
        this.#wasCutShort = true;
        resolve();
      };
    });
    if (!this.#hasToStop) {
      await this.#ownBlocks.read({
        interruption,
        nextHeight: () => this.#nextHeight(),
        sync: (from) => this.#sync(from),
      });
    }
    this.#makeWay = () => {};
    this.#wasCutShort ||= this.#hasToStop;
  }

  /** The last blocks, and what waits for the next. */
  async #readLast(): Promise<void> {
    this.#isLast = true;
    try {
      await this.#parts.requests.showingWaiting(async () => {
        await this.#sync();
        await this.#history.readUnconfirmed();
      });
    } finally {
      this.#isLast = false;
    }
  }

  /** False: it was cut short. */
  async #sync(from?: number): Promise<boolean> {
    const { wallet, publish } = this.#parts;
    await this.#addresses.count();
    const read = () => (this.#isRescanDue ? wallet.rescanBlockchain() : wallet.sync(from));
    do {
      const asked = this.#blocksAsked;
      await read();
      if (this.#blocksAsked === asked) {
        // Every half minute it takes its daemon for one that lacks blocks itself, which it asks for none.
        await read();
      }
    } while (await this.#addresses.widen());
    publish({ height: await wallet.getHeight() });
    this.#wasCutShort ||= !this.#isLast && this.#hasToStop;
    return !this.#wasCutShort;
  }

  /** By the last block and how far the wallet is: a block can be replaced by one of the same height. */
  async #chainEnd(): Promise<string | null> {
    const { requests, wallet } = this.#parts;
    return requests.topBlock ? `${requests.topBlock} ${await wallet.getHeight()}` : null;
  }

  async #nextHeight(): Promise<number> {
    const { wallet } = this.#parts;
    return Math.max(this.#isRescanDue ? 1 : await wallet.getHeight(), await wallet.getRestoreHeight());
  }

  /** When the library asks for blocks. */
  async #answer(path: string, request: Uint8Array, askDaemon: DaemonPost): Promise<DaemonAnswer> {
    const own = this.#ownBlocks.answer(path, request);
    if (own) {
      return own;
    }
    const answer = await askDaemon(path, request);
    return path === blocksPath && !this.#addresses.covers(answer.body)
      ? { ...answer, body: nothingNew }
      : answer;
  }

  async #scanFrom(start: number): Promise<void> {
    await this.#parts.wallet.setRestoreHeight(start);
    this.#parts.publish({ refreshFrom: start });
    this.#isRescanDue = true;
    this.#readUntil = null;
  }

  /** Only from the second time on has the library blocks to work on, and it does so before it ends. */
  #onBlocksAsked(): void {
    const { wallet, publish } = this.#parts;
    this.#blocksAsked += 1;
    if (this.#blocksAsked === 1) {
      // By now it has forgotten the old blocks, and a usual scan can do the rest.
      this.#isRescanDue = false;
      return;
    }
    publish({ height: heightNow(wallet) });
    if (!this.#isLast && this.#hasToStop) {
      this.#wasCutShort = true;
      void wallet.stopSyncing();
    }
  }

  get #hasToStop(): boolean {
    return this.#waiting > 0 || !this.#isEnabled || this.#isSaveDue;
  }

  get #isSaveDue(): boolean {
    return Date.now() - this.#unsavedSince > saveMs;
  }

  async #save(): Promise<boolean> {
    const { wallet, files, publish } = this.#parts;
    // Also when it fails: with a full disk the scan must not stop for a new try at every few blocks.
    this.#unsavedSince = Date.now();
    try {
      const { keys, cache } = await readWalletData(wallet);
      const refreshFrom = await wallet.getRestoreHeight();
      await files.save(refreshFrom === this.#savedRefreshFrom ? { cache } : { keys, cache });
      this.#savedRefreshFrom = refreshFrom;
      publish({ error: '' });
      return true;
    } catch (error) {
      throwWhenBroken(error);
      publish({ error: `could not save the wallet: ${(error as Error).message}` });
      return false;
    }
  }

  async #rest(): Promise<void> {
    if (this.#hasNews || !this.#isEnabled) {
      return;
    }
    await new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, restMs);
      this.#endRest = () => {
        clearTimeout(timer);
        resolve();
      };
    });
  }
}
