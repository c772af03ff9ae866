import { chainCapabilities } from '#/config/chain_capabilities';
import { StorageMessages } from '#/l10n/storage_messages';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { AppLogger } from '../utils/logger';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';
import { type CoHolderNote, groupCoHolderNotes } from './co_holder_notes';
import { isSyncableTxHash } from './is_syncable_tx_hash';
import { type SharedNotesIntervals, type SharedNotesParts, usualIntervals } from './shared_notes_parts';
import type { PassGate, WalletNotesSync } from './wallet_notes_sync';

export interface NoteEdit {
  readonly txId: string;
  /** Empty when deleted. */
  readonly note: string;
  readonly deleted: boolean;
}

/** "unavailable": no wallet is open that can share. "walletBusy": its view key can't be read now. */
export type SharedNotesEnableResult = 'ok' | 'unavailable' | 'walletBusy';

/**
 * Shares the notes of the open wallet with all who hold it, if they want that. What does the work is loaded with the
 * first wallet that shares.
 */
export class SharedNotesSyncService implements ProfileBound {
  readonly #parts: SharedNotesParts;
  readonly #intervals: SharedNotesIntervals;
  readonly #gate: PassGate = { isTaken: false };
  #walletId: string | null = null;
  /** Null unless the open wallet shares its notes, or is about to. */
  #sync: WalletNotesSync | null = null;
  #isInFront = true;

  constructor(parts: SharedNotesParts, intervals: Partial<SharedNotesIntervals> = {}) {
    this.#parts = parts;
    this.#intervals = { ...usualIntervals, ...intervals };
  }

  start(): void {
    this.#parts.session.addListener(() => this.#followSession());
    this.#followSession();
  }

  /** While the app is in the background. */
  pause(): void {
    this.#isInFront = false;
    this.#sync?.pause();
  }

  resume(): void {
    this.#isInFront = true;
    void this.#whileSharing((sync) => sync.resume());
  }

  async resetForProfile(): Promise<void> {
    this.#end();
    this.#walletId = null;
  }

  isEnabledForSession(): boolean {
    return this.#sharedWalletId !== null;
  }

  /** The newest note of each of the others, newest first. */
  async coHolderNotesFor(txId: string): Promise<readonly CoHolderNote[]> {
    const walletId = this.#sharedWalletId;
    return walletId !== null && isSyncableTxHash(txId)
      ? groupCoHolderNotes(await this.#parts.store.forTx(txId, walletId))
      : [];
  }

  /**
   * When a note that is written now counts as written, in milliseconds since 1970. The others drop what isn't newer than what
   * they have, and the clock may have been set back since. It counts without sharing too: they get the note when that is on
   * again.
   */
  timeOfEdit(walletId: string): number {
    const { clock, config } = this.#parts;
    return Math.max(clock.now(), config.lastSent(walletId) + 1);
  }

  /**
   * The edit counts as one of the wallet that is open now. Resolves when it is queued: from then on the others get it,
   * whatever becomes of the app. Never rejects.
   */
  async recordLocalEdit({ txId, note, deleted }: NoteEdit): Promise<void> {
    const { store } = this.#parts;
    const walletId = this.#sharedWalletId;
    if (walletId === null || !isSyncableTxHash(txId)) {
      return;
    }
    const updatedAt = this.timeOfEdit(walletId);
    const edit = { txHash: txId, note: deleted ? '' : note, updatedAt, deleted };
    try {
      await store.enqueueDirty(edit, walletId);
    } catch (error) {
      AppLogger.w(`Shared notes: could not queue an edit (${error})`);
      return;
    }
    void this.#whileSharing((sync) => sync.pushSoon());
  }

  /** Shares the notes of the open wallet from now on, those that it has included. */
  async enable(author: string): Promise<SharedNotesEnableResult> {
    const { config, session } = this.#parts;
    const { wallet, walletId } = session;
    if (!wallet || walletId === null || !canShare(wallet)) {
      return 'unavailable';
    }
    this.#end();
    const sync = await this.#load(walletId);
    const keys = await sync?.deriveKeys();
    if (!sync || !keys || sync !== this.#sync) {
      return 'walletBusy';
    }
    const isClean = this.isEnabled(walletId) || (await sync.emptyQueue());
    if (!isClean || sync !== this.#sync) {
      return 'walletBusy';
    }
    // Before sharing counts as on: should the app end meanwhile, no old note stays behind unnoticed.
    await sync.queueLocalNotes();
    if (sync !== this.#sync) {
      return 'walletBusy';
    }
    await settled(
      config.setAuthor(walletId, author),
      this.#switch(walletId, true),
      config.resetCursor(walletId),
    );
    if (sync === this.#sync) {
      if (this.#isInFront) {
        sync.arm();
      } else {
        void sync.upload();
      }
    }
    return 'ok';
  }

  /** Ends that for the open wallet, and forgets what the others have written. What they have got stays with them. */
  async disable(): Promise<void> {
    const { config, session, store } = this.#parts;
    const walletId = session.walletId ?? this.#walletId;
    this.#end();
    if (walletId === null) {
      return;
    }
    // All at once: after a wait another profile's settings and database may be there.
    const stored = settled(this.#switch(walletId, false), config.resetCursor(walletId));
    try {
      await store.clearAll(walletId);
    } catch (error) {
      AppLogger.w(`Shared notes: could not clear caches on disable (${error})`);
    }
    await stored;
  }

  isEnabled(walletId: string): boolean {
    return this.#parts.config.isEnabled(walletId);
  }

  /** The name that the others see beside the notes. Empty until one was given. */
  author(walletId: string): string {
    return this.#parts.config.author(walletId);
  }

  setAuthor(walletId: string, author: string): Promise<void> {
    return settled(this.#parts.config.setAuthor(walletId, author));
  }

  get #sharedWalletId(): string | null {
    return this.#walletId !== null && this.isEnabled(this.#walletId) ? this.#walletId : null;
  }

  get #isSharing(): boolean {
    const { wallet } = this.#parts.session;
    return this.#sharedWalletId !== null && wallet !== null && canShare(wallet);
  }

  /** At the next start the old setting counts again when the disk refuses this one. The user must know that. */
  async #switch(walletId: string, isOn: boolean): Promise<void> {
    const { config, losses } = this.#parts;
    try {
      await config.setEnabled(walletId, isOn);
    } catch (error) {
      losses.report(StorageMessages.notSaved);
      throw error;
    }
  }

  #followSession(): void {
    const { walletId } = this.#parts.session;
    if (walletId !== this.#walletId) {
      this.#end();
      this.#walletId = walletId;
    }
    void this.#whileSharing((sync) => sync.arm());
  }

  #end(): void {
    this.#sync?.end();
    this.#sync = null;
  }

  async #whileSharing(act: (sync: WalletNotesSync) => void): Promise<void> {
    if (this.#walletId === null || !this.#isSharing) {
      return;
    }
    const sync = await this.#load(this.#walletId);
    if (sync && sync === this.#sync && this.#isSharing && this.#isInFront) {
      act(sync);
    }
  }

  /** Null when another wallet is open by then. */
  async #load(walletId: string): Promise<WalletNotesSync | null> {
    const { WalletNotesSync } = await import('./wallet_notes_sync');
    if (walletId !== this.#walletId) {
      return null;
    }
    this.#sync ??= new WalletNotesSync(walletId, this.#parts, this.#intervals, this.#gate);
    return this.#sync;
  }
}

function canShare(wallet: LifecycleWallet): boolean {
  return chainCapabilities[wallet.coin.name].sharedNotes;
}

/** A setting that the disk refused counts until the app ends, and is stored with the next one. */
async function settled(...writes: readonly Promise<void>[]): Promise<void> {
  for (const write of await Promise.allSettled(writes)) {
    if (write.status === 'rejected') {
      AppLogger.w(`Shared notes: could not store a setting (${write.reason})`);
    }
  }
}

export const sharedNotesSyncServiceToken =
  boundServiceToken<SharedNotesSyncService>('SharedNotesSyncService');
