import type { CoinName, CoinType } from '../coins/coin_type';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';
import { noteLostStore } from '../storage/note_lost_store';
import { jsonList } from '../utils/json_list';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import { BrowserBookmark } from './browser_bookmark';
import { BrowserUrl } from './browser_url';
import { curatedBookmarksFor, hiddenCuratedIds } from './curated_bookmarks';

/** The oldest make room for new ones. */
const mostRows = 100;

interface StoreKeys {
  readonly rows: StoredKey;
  readonly hidden: StoredKey;
  readonly order: StoredKey;
  readonly filled: StoredKey;
}

const keys: Partial<Record<CoinName, StoreKeys>> = {
  zano: {
    rows: 'browser_bookmarks_v1',
    hidden: 'browser_hidden_dapps_v1',
    order: 'browser_bookmark_order_v1',
    filled: 'browser_metadata_backfilled_v1',
  },
  ethereum: {
    rows: 'browser_bookmarks_ethereum_v1',
    hidden: 'browser_hidden_dapps_ethereum_v1',
    order: 'browser_bookmark_order_ethereum_v1',
    filled: 'browser_metadata_backfilled_ethereum_v1',
  },
  tron: {
    rows: 'browser_bookmarks_tron_v1',
    hidden: 'browser_hidden_dapps_tron_v1',
    order: 'browser_bookmark_order_tron_v1',
    filled: 'browser_metadata_backfilled_tron_v1',
  },
  solana: {
    rows: 'browser_bookmarks_solana_v1',
    hidden: 'browser_hidden_dapps_solana_v1',
    order: 'browser_bookmark_order_solana_v1',
    filled: 'browser_metadata_backfilled_solana_v1',
  },
};

/**
 * The bookmarks of one chain: the web apps that the app suggests, but for those that the user removed, and the user's
 * own. It holds nothing itself, so it follows each change of the profile. What it writes shows at once; the promises
 * resolve when that is on the disk.
 */
export class BrowserBookmarkStore {
  readonly #preferences: AppPreferences;
  readonly #keys: StoreKeys;
  readonly #curated: readonly BrowserBookmark[];

  constructor(
    preferences: AppPreferences,
    readonly coin: CoinType,
  ) {
    const own = keys[coin.name];
    if (!own) {
      throw new RangeError(`coin: ${coin.name} has no dApp browser`);
    }
    this.#preferences = preferences;
    this.#keys = own;
    this.#curated = curatedBookmarksFor(coin);
  }

  static supportsCoin(coin: CoinType): boolean {
    return keys[coin.name] !== undefined;
  }

  /** All that the user sees, in the user's order. */
  read(): readonly BrowserBookmark[] {
    const stored = this.storedRows;
    const byId = new Map(stored.map((row) => [row.id, row]));
    const hidden = new Set(this.hiddenIds);
    const curated = this.#curated
      .filter(({ id }) => !hidden.has(id))
      .map((suggestion) => byId.get(suggestion.id) ?? suggestion);
    const notOwn = new Set([...this.#curated.map(({ id }) => id), ...hiddenCuratedIds()]);
    const own = stored.filter(({ id }) => !notOwn.has(id)).toSorted((a, b) => a.createdAt - b.createdAt);
    return this.#arranged([...curated, ...own]);
  }

  /** The user's own bookmarks, and suggestions that the user has changed. What can't be read counts as none. */
  get storedRows(): readonly BrowserBookmark[] {
    let rows: readonly unknown[];
    try {
      rows = this.storedJson;
    } catch (error) {
      AppLogger.w(`BrowserBookmarkStore: unreadable blob: ${error}`);
      return [];
    }
    return rows.flatMap((row) => {
      try {
        return BrowserBookmark.fromJson(row);
      } catch (error) {
        AppLogger.w(`BrowserBookmarkStore: skipping unreadable entry: ${error}`);
        return [];
      }
    });
  }

  /** The same as they are stored. Throws a `FormatException` when that is no list. */
  get storedJson(): readonly unknown[] {
    return jsonList(parseJson(this.#preferences.getString(this.#keys.rows) || '[]'));
  }

  storedRow(id: string): BrowserBookmark | null {
    return this.storedRows.find((row) => row.id === id) ?? null;
  }

  /** Takes the place of the one with its id, and shows it again. */
  async save(bookmark: BrowserBookmark): Promise<void> {
    const others = this.storedRows.filter(({ id }) => id !== bookmark.id);
    await Promise.all([this.replaceStoredRows([...others, bookmark]), this.unhide(bookmark.id)]);
  }

  async remove(id: string): Promise<void> {
    const isCurated = this.#curated.some((suggestion) => suggestion.id === id);
    await Promise.all([
      this.replaceStoredRows(this.storedRows.filter((row) => row.id !== id)),
      isCurated && this.setHidden(id, true),
    ]);
  }

  /** What can't be read goes with it. Both writes begin at once: the backup would take that for deleted by the user. */
  async replaceStoredRows(rows: readonly BrowserBookmark[]): Promise<void> {
    const newest =
      rows.length > mostRows ? rows.toSorted((a, b) => a.createdAt - b.createdAt).slice(-mostRows) : rows;
    await Promise.all([
      this.#isDamaged && noteLostStore(this.#preferences, 'preferences'),
      this.#preferences.setString(this.#keys.rows, JSON.stringify(newest)),
    ]);
  }

  get #isDamaged(): boolean {
    try {
      return this.storedJson.length > this.storedRows.length;
    } catch {
      return true;
    }
  }

  /** The suggestions that the user removed. */
  get hiddenIds(): readonly string[] {
    return this.#preferences.getStringList(this.#keys.hidden) ?? [];
  }

  unhide(id: string): Promise<void> {
    return this.setHidden(id, false);
  }

  async setHidden(id: string, isHidden: boolean): Promise<void> {
    const hidden = this.hiddenIds;
    if (hidden.includes(id) !== isHidden) {
      const next = isHidden ? [...hidden, id] : hidden.filter((other) => other !== id);
      await this.#preferences.setStringList(this.#keys.hidden, next);
    }
  }

  saveOrder(ids: readonly string[]): Promise<void> {
    return this.#preferences.setStringList(this.#keys.order, ids);
  }

  /** The bookmark of a page, whatever else its address says. */
  lookup(url: string): BrowserBookmark | null {
    return findPage(this.read(), url);
  }

  /** The suggestion for a page, also when the user has removed it. */
  curatedFor(url: string): BrowserBookmark | null {
    return findPage(this.#curated, url);
  }

  /**
   * Why a bookmark from elsewhere can't stand here. Null: it can. A suggestion may have got another name, but under it people
   * expect the page that the app suggests.
   */
  refusalOf({ id, url }: Pick<BrowserBookmark, 'id' | 'url'>): string | null {
    const suggestion = this.#curated.find((each) => each.id === id);
    if (!BrowserUrl.normalize(url)) {
      return 'no address of the web';
    }
    return suggestion && this.curatedFor(url) !== suggestion ? 'another page than the suggested one' : null;
  }

  /** Whether missing details of all bookmarks have been looked up once. */
  get isMetadataFilled(): boolean {
    return this.#preferences.getBool(this.#keys.filled) ?? false;
  }

  markMetadataFilled(): Promise<void> {
    return this.#preferences.setBool(this.#keys.filled, true);
  }

  /** What is in no order yet comes last. */
  #arranged(bookmarks: readonly BrowserBookmark[]): readonly BrowserBookmark[] {
    const left = new Map(bookmarks.map((bookmark) => [bookmark.id, bookmark]));
    const ordered = (this.#preferences.getStringList(this.#keys.order) ?? []).flatMap((id) => {
      const bookmark = left.get(id);
      left.delete(id);
      return bookmark ?? [];
    });
    return [...ordered, ...left.values()];
  }
}

function findPage(bookmarks: readonly BrowserBookmark[], url: string): BrowserBookmark | null {
  const page = pageOf(url);
  return bookmarks.find((bookmark) => pageOf(bookmark.url) === page) ?? null;
}

/** Host and path alone say which page it is. */
function pageOf(url: string): string {
  if (!URL.canParse(url) || !new URL(url).host) {
    return url.trim().toLowerCase();
  }
  const { hostname, pathname } = new URL(url);
  return `${hostname}${pathname}`.replace(/\/$/, '');
}
