import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { jsonList } from '../utils/json_list';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import { rescaleSwapHistory } from './rescale_swap_history';
import { SwapHistoryEntry } from './swap_history_entry';

const historyKey = 'swap_history_v1';
/** Texts of the history that could not be read in full. Addresses of open orders may be in there. */
const asideTextsKey = 'swap_history_v1_damaged';

/** Finished swaps make room for new ones, open ones never do. */
const mostEntries = 100;

interface StoredHistory {
  readonly text: string;
  /** As stored. */
  readonly entries: readonly SwapHistoryEntry[];
  readonly isDamaged: boolean;
}

/**
 * All swaps of a profile. Reads are synchronous; a write shows in them at once and resolves when it is stored.
 *
 * The store of the app follows the loaded profile. Whoever waits before he writes makes one of his own while the right
 * profile is loaded: `new SwapHistoryStore(preferences.view(activeProfile.id))`.
 */
export class SwapHistoryStore implements ProfileBound {
  readonly #preferences: AppPreferences;
  #last: StoredHistory | null = null;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  async resetForProfile(): Promise<void> {
    this.#last = null;
  }

  /** Newest first, as `read`. */
  readAll(): readonly SwapHistoryEntry[] {
    return newestFirst(this.#stored.entries);
  }

  read(walletId: string): readonly SwapHistoryEntry[] {
    return this.readAll().filter((entry) => entry.walletId === walletId);
  }

  /** The wallet's newest swap that isn't finished. */
  activeFor(walletId: string): SwapHistoryEntry | null {
    return this.read(walletId).find(({ isOpen, kind }) => isOpen && kind === 'swap') ?? null;
  }

  byId(id: string): SwapHistoryEntry | null {
    return this.#stored.entries.find((entry) => entry.id === id) ?? null;
  }

  /** What the wallet's payment with this transaction id was for. */
  forDeposit(txId: string): SwapHistoryEntry | null {
    return txId === ''
      ? null
      : (this.#stored.entries.findLast((entry) => entry.depositTxId === txId) ?? null);
  }

  /** An entry takes the place of the one with its id. */
  async upsert(...entries: readonly SwapHistoryEntry[]): Promise<void> {
    await this.#write(withinLimit(this.#with(entries)));
  }

  /** Whether it would have to go at once, to make room for what is there. */
  hasRoomFor(entry: SwapHistoryEntry): boolean {
    return withinLimit(this.#with([entry])).includes(entry);
  }

  async clear(walletId: string): Promise<void> {
    const { entries } = this.#stored;
    const kept = entries.filter((entry) => entry.walletId !== walletId);
    if (kept.length < entries.length) {
      await this.#write(kept);
    }
  }

  #with(entries: readonly SwapHistoryEntry[]): readonly SwapHistoryEntry[] {
    const ids = new Set(entries.map(({ id }) => id));
    return newestFirst([...this.#stored.entries.filter(({ id }) => !ids.has(id)), ...entries]);
  }

  get #stored(): StoredHistory {
    rescaleSwapHistory(this.#preferences);
    const text = this.#preferences.getString(historyKey) ?? '';
    if (this.#last?.text !== text) {
      this.#last = readHistory(text);
    }
    return this.#last;
  }

  /** Both writes begin at once: after a wait the preferences may be those of another profile. */
  async #write(entries: readonly SwapHistoryEntry[]): Promise<void> {
    const { isDamaged, text } = this.#stored;
    const aside = this.#preferences.getStringList(asideTextsKey) ?? [];
    await Promise.all([
      isDamaged && this.#preferences.setStringList(asideTextsKey, [...aside, text]),
      this.#preferences.setString(historyKey, JSON.stringify(entries)),
    ]);
  }
}

export const swapHistoryStoreToken = boundServiceToken<SwapHistoryStore>('SwapHistoryStore');

function readHistory(text: string): StoredHistory {
  const entries: SwapHistoryEntry[] = [];
  let isDamaged = false;
  const tryTo = (read: () => void, trouble: string) => {
    try {
      read();
    } catch (error) {
      isDamaged = true;
      AppLogger.w(`SwapHistoryStore: ${trouble}: ${error}`);
    }
  };
  tryTo(() => {
    for (const json of jsonList(parseJson(text || '[]'))) {
      tryTo(() => entries.push(SwapHistoryEntry.fromJson(json)), 'skipping unreadable history entry');
    }
  }, 'unreadable history blob');
  return { text, entries, isDamaged };
}

function newestFirst(entries: readonly SwapHistoryEntry[]): readonly SwapHistoryEntry[] {
  return entries.toSorted((a, b) => b.createdAt - a.createdAt);
}

/** Takes them newest first. */
function withinLimit(entries: readonly SwapHistoryEntry[]): readonly SwapHistoryEntry[] {
  let room = Math.max(0, mostEntries - entries.filter(({ isOpen }) => isOpen).length);
  return entries.filter(({ isOpen }) => {
    if (!isOpen) {
      room -= 1;
    }
    return isOpen || room >= 0;
  });
}
