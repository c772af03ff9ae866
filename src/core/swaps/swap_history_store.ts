import type { AppPreferences } from '../preferences/stored_keys';
import { StoredRecords } from '../preferences/stored_records';
import { withinLimit } from '../preferences/within_limit';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { rescaleSwapHistory } from './rescale_swap_history';
import { SwapHistoryEntry } from './swap_history_entry';

/** Finished swaps make room for new ones, open ones never do. */
const mostEntries = 100;

/**
 * All swaps of a profile. Reads are synchronous; a write shows in them at once and resolves when it is stored.
 *
 * The store of the app follows the loaded profile. Whoever waits before he writes makes one of his own while the right
 * profile is loaded: `new SwapHistoryStore(preferences.view(activeProfile.id))`.
 */
export class SwapHistoryStore implements ProfileBound {
  readonly #preferences: AppPreferences;
  readonly #records: StoredRecords<SwapHistoryEntry>;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
    this.#records = new StoredRecords(preferences, {
      key: 'swap_history_v1',
      asideKey: 'swap_history_v1_damaged', // Addresses of open orders may be in there.
      fromJson: SwapHistoryEntry.fromJson,
      owner: 'SwapHistoryStore',
    });
  }

  /** Each read looks whether the text is still the same. */
  async resetForProfile(): Promise<void> {}

  /** Newest first, as `read`. */
  readAll(): readonly SwapHistoryEntry[] {
    return newestFirst(this.#stored);
  }

  read(walletId: string): readonly SwapHistoryEntry[] {
    return this.readAll().filter((entry) => entry.walletId === walletId);
  }

  /** The wallet's newest swap that isn't finished. */
  activeFor(walletId: string): SwapHistoryEntry | null {
    return this.read(walletId).find(({ isOpen, kind }) => isOpen && kind === 'swap') ?? null;
  }

  byId(id: string): SwapHistoryEntry | null {
    return this.#stored.find((entry) => entry.id === id) ?? null;
  }

  /** What the wallet's payment with this transaction id was for. */
  forDeposit(txId: string): SwapHistoryEntry | null {
    return txId === '' ? null : (this.#stored.findLast((entry) => entry.depositTxId === txId) ?? null);
  }

  /** An entry takes the place of the one with its id. */
  async upsert(...entries: readonly SwapHistoryEntry[]): Promise<void> {
    await this.#records.write(this.#within(this.#with(entries)));
  }

  /** Whether it would have to go at once, to make room for what is there. */
  hasRoomFor(entry: SwapHistoryEntry): boolean {
    return this.#within(this.#with([entry])).includes(entry);
  }

  /** Swaps that a service sends, so that no payment of the wallet tells of them: those that it hasn't answered. */
  unansweredOf(walletId: string): readonly string[] {
    return this.#preferences.getStringList(`swap_unanswered_${walletId}`) ?? [];
  }

  async setUnanswered(walletId: string, swaps: readonly string[]): Promise<void> {
    const key = `swap_unanswered_${walletId}` as const;
    await (swaps.length > 0 ? this.#preferences.setStringList(key, swaps) : this.#preferences.remove(key));
  }

  async clear(walletId: string): Promise<void> {
    const entries = this.#stored;
    const kept = entries.filter((entry) => entry.walletId !== walletId);
    if (kept.length < entries.length) {
      await this.#records.write(kept);
    }
  }

  #within(entries: readonly SwapHistoryEntry[]): readonly SwapHistoryEntry[] {
    return withinLimit(mostEntries, entries, ({ isOpen }) => isOpen);
  }

  #with(entries: readonly SwapHistoryEntry[]): readonly SwapHistoryEntry[] {
    const ids = new Set(entries.map(({ id }) => id));
    return newestFirst([...this.#stored.filter(({ id }) => !ids.has(id)), ...entries]);
  }

  get #stored(): readonly SwapHistoryEntry[] {
    rescaleSwapHistory(this.#preferences);
    return this.#records.all;
  }
}

export const swapHistoryStoreToken = boundServiceToken<SwapHistoryStore>('SwapHistoryStore');

function newestFirst(entries: readonly SwapHistoryEntry[]): readonly SwapHistoryEntry[] {
  return entries.toSorted((a, b) => b.createdAt - a.createdAt);
}
