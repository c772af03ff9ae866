import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';
import { RepeatedPass } from '../wallet/sync/repeated_pass';
import { isSyncableTxHash } from './is_syncable_tx_hash';
import type { NotesKeys } from './notes_keys';
import type { NotesPass } from './notes_pass';
import { NotesProtocol } from './notes_protocol';
import { pullNotes } from './pull_notes';
import { pushNotes } from './push_notes';
import { ServerPatience } from './server_patience';
import { SharedNotesApi } from './shared_notes_api';
import type { LocalNoteSnapshot, SharedNotesIntervals, SharedNotesParts } from './shared_notes_parts';

const mostBatchesInAPass = 4;
const mostBatchesInAnUpload = 400;

/** Shared by all wallets that are opened one after the other. */
export interface PassGate {
  isTaken: boolean;
}

/** Keeps the notes of the open wallet in step with those of the others who hold it, until `end`. */
export class WalletNotesSync {
  readonly #walletId: string;
  readonly #parts: SharedNotesParts;
  readonly #intervals: SharedNotesIntervals;
  readonly #gate: PassGate;
  readonly #api: SharedNotesApi;
  readonly #server: ServerPatience;
  readonly #passes: RepeatedPass;
  #keys: NotesKeys | null = null;
  #hasEnded = false;
  #lastPullAt = Number.NEGATIVE_INFINITY;
  #cancelPush: Cancel = () => {};

  constructor(walletId: string, parts: SharedNotesParts, intervals: SharedNotesIntervals, gate: PassGate) {
    this.#walletId = walletId;
    this.#parts = parts;
    this.#intervals = intervals;
    this.#gate = gate;
    this.#api = new SharedNotesApi(parts.http, parts.apiUrl);
    this.#server = new ServerPatience(parts.clock);
    this.#passes = new RepeatedPass(intervals.pass, () => this.#pass());
  }

  /** Starts the passes, with one at once. */
  arm(): void {
    this.#passes.start();
    this.#pass();
  }

  /** What runs goes on to its end. */
  pause(): void {
    this.#passes.stop();
    this.#cancelPush();
  }

  resume(): void {
    this.#server.retryUnavailable();
    this.arm();
  }

  end(): void {
    this.pause();
    this.#hasEnded = true;
    this.#keys?.wipe();
    this.#keys = null;
  }

  /** Once nothing more has been edited for a while. */
  pushSoon(): void {
    this.#cancelPush();
    this.#cancelPush = startTimer(
      this.#intervals.editPause,
      () => void this.#run((pass) => this.#push(pass)),
    );
  }

  /**
   * Drops what waits since an earlier attempt to share, which the end of the app cut short: notes in it can have been deleted
   * since. False when they are still there.
   */
  async emptyQueue(): Promise<boolean> {
    try {
      await this.#parts.store.clearAll(this.#walletId);
      return true;
    } catch (error) {
      AppLogger.w(`Shared notes: could not clear the queue before sharing (${error})`);
      return false;
    }
  }

  /** Those that were written before they were shared. */
  async queueLocalNotes(): Promise<void> {
    const { loadLocalNotes, store } = this.#parts;
    let notes: readonly LocalNoteSnapshot[] = [];
    try {
      notes = await loadLocalNotes(this.#walletId);
    } catch (error) {
      AppLogger.w(`Shared notes: could not read local notes to migrate (${error})`);
    }
    const queue = async ({ txId, note, updatedAt }: LocalNoteSnapshot) => {
      try {
        await store.enqueueDirty({ txHash: txId, note, updatedAt, deleted: false }, this.#walletId);
      } catch (error) {
        AppLogger.w(`Shared notes: could not queue a note to migrate (${error})`);
      }
    };
    if (!this.#hasEnded) {
      await Promise.all(notes.filter(({ txId, note }) => isSyncableTxHash(txId) && note !== '').map(queue));
    }
  }

  /** Sends all that waits, at a pace that leaves the server time for others. */
  async upload(): Promise<void> {
    const pace = { mostBatches: mostBatchesInAnUpload, gapMs: this.#intervals.betweenUploads };
    await this.#run((pass) => pushNotes(pass, pace), 'migration upload stopped early');
  }

  /** Null while the wallet can't give its view key, and once it was closed. */
  async deriveKeys(): Promise<NotesKeys | null> {
    const { wallet } = this.#parts.session;
    if (this.#keys || !wallet) {
      return this.#keys;
    }
    const keys = await NotesProtocol.deriveKeys(await viewKeyOf(wallet));
    if (this.#hasEnded || this.#parts.session.wallet !== wallet) {
      keys?.wipe();
      return null;
    }
    this.#keys ??= keys;
    return this.#keys;
  }

  #pass(): void {
    void this.#run((pass) => this.#pullAndPush(pass));
  }

  /**
   * One at a time, also after the wallet was closed and opened again: an edit that is still on its way must not arrive
   * after a newer one. What comes due meanwhile is dropped: the edits wait for the next pass.
   */
  async #run(work: (pass: NotesPass) => Promise<void>, failure = 'sync pass failed'): Promise<void> {
    const { config } = this.#parts;
    if (this.#gate.isTaken || this.#hasEnded || !this.#server.mayAsk || !config.isEnabled(this.#walletId)) {
      return;
    }
    this.#gate.isTaken = true;
    try {
      const keys = await this.deriveKeys();
      if (keys) {
        await work(await this.#passWith(keys));
      }
    } catch (error) {
      AppLogger.w(`Shared notes: ${failure} (${error})`);
    } finally {
      this.#gate.isTaken = false;
    }
  }

  async #passWith(keys: NotesKeys): Promise<NotesPass> {
    const { config, store } = this.#parts;
    return {
      walletId: this.#walletId,
      keys,
      deviceId: await config.deviceId(this.#walletId),
      config,
      store,
      api: this.#api,
      isLive: () => this.#keys === keys && config.isEnabled(this.#walletId),
      heed: (outcome) => this.#server.heed(outcome),
    };
  }

  async #pullAndPush(pass: NotesPass): Promise<void> {
    const { clock } = this.#parts;
    const isDue = clock.elapsed() - this.#lastPullAt >= this.#intervals.betweenPulls;
    if (isDue && (await pullNotes(pass))) {
      this.#lastPullAt = clock.elapsed();
    }
    if (this.#server.mayAsk) {
      await this.#push(pass);
    }
  }

  #push(pass: NotesPass): Promise<void> {
    const pace = { mostBatches: mostBatchesInAPass, gapMs: this.#intervals.betweenBatches };
    return pushNotes(pass, pace);
  }
}

/** Empty while the wallet can't tell it. */
async function viewKeyOf(wallet: LifecycleWallet): Promise<string> {
  try {
    return (await wallet.getKeyMaterial()).secretViewKey;
  } catch (error) {
    AppLogger.w(`Shared notes: view key unavailable (${errorType(error)}); staying local`);
    return '';
  }
}
