/*
 * Shows the bookmarks of one chain at a time and writes changes through that chain's store. What
 * the user changes goes to the store and then through `#keep`, which reads the store into a new
 * state at once and deals with a failed write later. Details from pages come in the background,
 * for one bookmark through `#fillLater` or for a whole chain through `#fillAll`. Both end in
 * `#fill`, which looks at the profile and the stored row again after its fetch, since either may
 * have changed.
 */
import { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { BrowserBookmarkStore } from '#/core/browser/browser_bookmark_store';
import type { BrowserBookmarkStores } from '#/core/browser/browser_bookmark_stores';
import { BrowserUrl } from '#/core/browser/browser_url';
import { CoinType } from '#/core/coins/coin_type';
import type { ProfileBound } from '#/core/profile_bound/profile_bound';
import { boundServiceToken } from '#/core/profile_bound/profile_manifest';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { RestoredData } from '#/core/storage/restored_data';
import type { StorageLosses } from '#/core/storage/storage_losses';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { StorageMessages } from '#/l10n/storage_messages';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { Value } from '#/toolkit/value';
import { BookmarkMetadata } from '../data/bookmark_metadata';
import type { BookmarkMetadataFetcher } from '../data/bookmark_metadata_fetcher';

interface BookmarksFields {
  /** Whose bookmarks they are. */
  readonly coin: CoinType;
  readonly bookmarks: readonly BrowserBookmark[];
}

export class BrowserBookmarksState extends Value<BookmarksFields> {}

interface BookmarksParts {
  readonly stores: BrowserBookmarkStores;
  readonly session: WalletSessionManager;
  readonly fetcher: Pick<BookmarkMetadataFetcher, 'fetch'>;
  readonly restored: RestoredData;
  readonly losses: Pick<StorageLosses, 'report'>;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/**
 * The bookmarks of the open wallet's chain. They stay when the app locks, or when a wallet opens whose chain has no browser.
 */
export class BrowserBookmarksCubit extends Cubit<BrowserBookmarksState> implements ProfileBound {
  readonly #parts: BookmarksParts;
  readonly #stopListening: readonly Cancel[];
  /**
   * The store of the chain in front. Work that waits must hold on to the store it began with,
   * because a wallet of another chain replaces this one.
   */
  #store: BrowserBookmarkStore;
  /** Rises with each change of the profile. What was begun before it writes nothing any more. */
  #profile = 0;
  /**
   * Remembers the request, so that a chain which comes to the front later is filled too.
   */
  #isFillWanted = false;
  #isFilling = false;

  constructor(parts: BookmarksParts) {
    // The base class needs a state before the session can be asked, so the list begins with Zano;
    // `#followSession` below moves it to the chain of a wallet that is already open.
    const store = parts.stores.forCoin(CoinType.zano);
    super(stateOf(store));
    this.#parts = parts;
    this.#store = store;
    this.#stopListening = [
      parts.session.addListener(() => this.#followSession()),
      parts.restored.addListener(() => this.#publish()),
    ];
    this.#followSession();
  }

  /** Answers false when the address is none. */
  add(name: string, url: string, metadata = BookmarkMetadata.empty): boolean {
    const address = BrowserUrl.normalize(url);
    if (!address) {
      return false;
    }
    const store = this.#store;
    const typedName = name.trim();
    const suggestion = store.curatedFor(address.href);
    if (suggestion) {
      // An empty name, or the suggestion's own, just brings the suggestion back. Another name is
      // saved in a copy with the same id, so the address doesn't appear twice.
      const isRenamed = typedName !== '' && typedName !== suggestion.name;
      this.#keep(
        isRenamed ? store.save(suggestion.copyWith({ name: typedName })) : store.unhide(suggestion.id),
      );
      return true;
    }
    const bookmark = new BrowserBookmark({
      id: crypto.randomUUID(),
      name: typedName || metadata.name || address.hostname,
      url: address.href,
      description: metadata.description,
      iconAsset: null,
      iconUrl: metadata.iconUrl,
      curated: false,
      createdAt: Math.trunc(this.#parts.clock.now()),
    });
    this.#keep(store.save(bookmark));
    // Without details the name may be just the host, such as 'shop.test'; `withMetadata`
    // recognises that later and lets the page's name replace it.
    if (metadata.isEmpty) {
      void this.#fillLater(bookmark);
    }
    return true;
  }

  /** Answers false when the address is none. */
  edit(edited: BrowserBookmark): boolean {
    const address = BrowserUrl.normalize(edited.url);
    if (!address) {
      return false;
    }
    // Must be read before the save, which puts the new address into the row and would hide the
    // change.
    const before = this.#store.storedRow(edited.id);
    const bookmark = edited.copyWith({ name: edited.name.trim() || address.hostname, url: address.href });
    this.#keep(this.#store.save(bookmark));
    const { curated, description, iconUrl, url } = bookmark;
    // Details that came along with the edit are kept, even for a new address; a page is read when
    // both are missing.
    if (!curated && before && before.url !== url && description === '' && iconUrl === null) {
      void this.#fillLater(bookmark);
    }
    return true;
  }

  /** What was dragged may have changed meanwhile; only the order of the ids counts. */
  arrange(bookmarks: readonly BrowserBookmark[]): void {
    this.#keep(this.#store.saveOrder(bookmarks.map(({ id }) => id)));
  }

  /** Answers what brings the bookmark back, into the list of its own chain and profile. */
  remove(bookmark: BrowserBookmark): () => void {
    const store = this.#store;
    const profile = this.#profile;
    this.#keep(store.remove(bookmark.id));
    return () => {
      // A reset keeps the same store object, which then serves the next profile. Without this
      // check the undo would write the old bookmark there.
      if (profile === this.#profile) {
        this.#keep(store.save(bookmark));
      }
    };
  }

  lookup(url: string): BrowserBookmark | null {
    return this.#store.lookup(url);
  }

  curatedFor(url: string): BrowserBookmark | null {
    return this.#store.curatedFor(url);
  }

  loadMetadata(url: string): Promise<BookmarkMetadata> {
    return this.#parts.fetcher.fetch(url);
  }

  /** Looks up names, descriptions and icons that bookmarks lack, once for each chain and profile. */
  fillMissingMetadata(): void {
    this.#isFillWanted = true;
    if (!this.#isFilling) {
      void this.#fillAll();
    }
  }

  /**
   * The count rises first, so that work still waiting finds itself outdated. Clearing `#isFilling`
   * lets the new profile start its own run while an old one still hangs in a fetch. The profile
   * itself must have changed already, since `#publish` reads the store right away. A new fill
   * needs a new call of `fillMissingMetadata`.
   */
  async resetForProfile(): Promise<void> {
    this.#profile += 1;
    this.#isFillWanted = false;
    this.#isFilling = false;
    this.#publish();
  }

  override close(): void {
    for (const stop of this.#stopListening) {
      stop();
    }
    super.close();
  }

  #followSession(): void {
    const coin = this.#parts.session.wallet?.coin;
    // No wallet, the same chain or a chain without bookmarks leaves the list as it is.
    if (coin && coin !== this.#store.coin && BrowserBookmarkStore.supportsCoin(coin)) {
      this.#store = this.#parts.stores.forCoin(coin);
      this.#publish();
      // If a run is still going, this call starts no second one; that run comes to the new store
      // in its next round.
      if (this.#isFillWanted) {
        this.fillMissingMetadata();
      }
    }
  }

  #publish(): void {
    this.emit(stateOf(this.#store));
  }

  /** A change shows at once. The user hears of a disk that doesn't take it. */
  #keep(write: Promise<void>): void {
    this.#publish();
    // A failed write is logged and reported, but not thrown to the caller, who has long gone on.
    write.catch((error) => {
      AppLogger.w(`BrowserBookmarksCubit: not stored (${errorType(error)})`);
      this.#parts.losses.report(StorageMessages.notSaved);
    });
  }

  /**
   * Goes through the rows of the store in front one by one, marks that store, then looks at which
   * store is in front now. If Tron opens during a Zano run, Zano is finished and marked first,
   * then Tron follows. The loop ends at a store that is marked already.
   */
  async #fillAll(): Promise<void> {
    const profile = this.#profile;
    const isOver = () => this.isClosed || profile !== this.#profile;
    this.#isFilling = true;
    try {
      // Another chain may have come to the front meanwhile.
      for (let store = this.#store; !store.isMetadataFilled; store = this.#store) {
        for (const bookmark of store.storedRows.filter(lacksMetadata)) {
          await this.#fill(store, bookmark);
          // Checked after each wait: a run from the old profile must not go on with its rows, or
          // mark the new profile's store as filled.
          if (isOver()) {
            return;
          }
        }
        // Marked even when pages had nothing to say, so they aren't asked again. An error skips
        // this, and a later request tries the chain once more.
        await store.markMetadataFilled();
        if (isOver()) {
          return;
        }
      }
    } catch (error) {
      AppLogger.w(`BrowserBookmarksCubit: bookmark details not filled: ${error}`);
    } finally {
      // After a reset the flag may belong to a newer run, which this one must not declare
      // finished.
      if (profile === this.#profile) {
        this.#isFilling = false;
      }
    }
  }

  async #fillLater(bookmark: BrowserBookmark): Promise<void> {
    try {
      // The store is taken before anything waits, so the details go to the chain where the
      // bookmark was added or edited.
      await this.#fill(this.#store, bookmark);
    } catch (error) {
      AppLogger.w(`BrowserBookmarksCubit: bookmark details not filled: ${error}`);
    }
  }

  async #fill(store: BrowserBookmarkStore, { id, url }: BrowserBookmark): Promise<void> {
    if (!URL.canParse(url)) {
      return;
    }
    const profile = this.#profile;
    const metadata = await this.#parts.fetcher.fetch(url);
    if (this.isClosed || profile !== this.#profile || metadata.isEmpty) {
      return;
    }
    // The user may have changed or removed it.
    const row = store.storedRow(id);
    // Works on the row as it is now, not on the bookmark from before the fetch. A removed row or
    // another address gives null, and a name typed meanwhile survives.
    const filled = row?.url === url ? withMetadata(row, metadata) : null;
    // A reply that adds nothing causes no write and no new state.
    if (filled && JSON.stringify(filled) !== JSON.stringify(row)) {
      const saved = store.save(filled);
      this.#publish();
      await saved;
    }
  }
}

export const browserBookmarksCubitToken = boundServiceToken<BrowserBookmarksCubit>('BrowserBookmarksCubit');

function stateOf(store: BrowserBookmarkStore): BrowserBookmarksState {
  return new BrowserBookmarksState({ coin: store.coin, bookmarks: store.read() });
}

/**
 * One missing detail is enough here, while `edit` reads a page when both are missing. Suggestions
 * never count.
 */
function lacksMetadata({ curated, description, iconUrl }: BrowserBookmark): boolean {
  return !curated && (iconUrl === null || description === '');
}

/** What the user has written stays. */
function withMetadata(bookmark: BrowserBookmark, metadata: BookmarkMetadata): BrowserBookmark {
  const { description, host, iconUrl, name, url } = bookmark;
  // A name equal to the host counts as one that nobody typed. If the page gives no name either,
  // the host stays.
  const isNameless = name === host || name === BrowserUrl.hostOf(url);
  return bookmark.copyWith({
    name: (isNameless && metadata.name) || name,
    description: description || metadata.description,
    iconUrl: iconUrl ?? metadata.iconUrl,
  });
}
