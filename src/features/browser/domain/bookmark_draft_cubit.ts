import { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { BrowserUrl } from '#/core/browser/browser_url';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer, withTimeLimit } from '#/toolkit/timers';
import { Value } from '#/toolkit/value';
import { BookmarkMetadata } from '../data/bookmark_metadata';

/** How long nobody types before a page is read. */
const typingMs = 800;
const longestWaitMs = 6_000;

export interface BrowserBookmarkDraft {
  /** May be empty: then the site's own name counts. */
  readonly name: string;
  readonly url: string;
  /** Null when the page was not read. */
  readonly metadata: BookmarkMetadata | null;
}

export interface BookmarkDraftOptions {
  readonly load: (url: string) => Promise<BookmarkMetadata>;
  /** The bookmark to change. Left out: a new one. */
  readonly initial?: BrowserBookmark;
  readonly initialUrl?: string;
  readonly initialName?: string;
  /** The web app that the app itself suggests for an address. */
  readonly curatedFor?: (url: string) => BrowserBookmark | null;
}

interface DraftFields {
  readonly name: string;
  readonly url: string;
  readonly hasAddressError: boolean;
  /** The address that the text stands for. */
  readonly address: string | null;
  /** What its page says about itself. */
  readonly metadata: BookmarkMetadata | null;
  readonly isSaving: boolean;
}

export class BookmarkDraftState extends Value<DraftFields> {}

/** A bookmark that is being written. It fills itself in from the page, and never over what the user has typed. */
export class BookmarkDraftCubit extends Cubit<BookmarkDraftState> {
  readonly #options: BookmarkDraftOptions;
  #isNameTyped: boolean;
  /** The last name that was filled in here. */
  #filledName: string | null = null;
  #reading: Promise<BookmarkMetadata> | null = null;
  #cancelTimer: Cancel = () => {};

  constructor(options: BookmarkDraftOptions) {
    const { initial, initialName = '', initialUrl = '' } = options;
    const url = initial?.url ?? initialUrl;
    super(
      new BookmarkDraftState({
        name: initial?.name ?? initialName,
        url,
        hasAddressError: false,
        address: addressIn(url),
        metadata: null,
        isSaving: false,
      }),
    );
    this.#options = options;
    this.#isNameTyped = initial !== undefined;
  }

  start(): void {
    this.#followAddress((address) => void this.#read(address));
  }

  changeName(name: string): void {
    this.#isNameTyped = this.#options.initial !== undefined || name.trim() !== '';
    this.emit(this.state.copyWith({ name }));
  }

  changeUrl(url: string): void {
    const address = addressIn(url);
    const changed = this.state.copyWith({ url, hasAddressError: false });
    if (address === this.state.address) {
      this.emit(changed);
      return;
    }
    this.#cancelTimer();
    this.#reading = null;
    const isNameStale = !this.#isNameTyped && this.#filledName !== null && changed.name === this.#filledName;
    this.emit(changed.copyWith({ address, metadata: null, name: isNameStale ? '' : changed.name }));
    this.#followAddress((address) => {
      this.#cancelTimer = startTimer(typingMs, () => void this.#read(address));
    });
  }

  /** Null when there is nothing to save, or somebody saves already. */
  async submit(): Promise<BrowserBookmarkDraft | null> {
    const { address, isSaving } = this.state;
    if (isSaving) {
      return null;
    }
    if (address === null) {
      this.emit(this.state.copyWith({ hasAddressError: true }));
      return null;
    }
    const metadata = this.#readsPage(address) ? await this.#metadataFor(address) : null;
    return this.isClosed ? null : { name: this.state.name.trim(), url: address, metadata };
  }

  /** The bookmark as it will look; null without an address. */
  get preview(): { readonly bookmark: BrowserBookmark; readonly isLoading: boolean } | null {
    const { address, metadata, name } = this.state;
    if (address === null) {
      return null;
    }
    const { initial } = this.#options;
    const isRead = this.#readsPage(address);
    const read = new BrowserBookmark({
      id: '',
      name: metadata?.name ?? '',
      url: address,
      description: metadata?.description ?? '',
      iconAsset: null,
      iconUrl: metadata?.iconUrl ?? null,
      curated: false,
      createdAt: 0,
    });
    const kept = initial && !isRead ? initial.copyWith({ url: address }) : read;
    const bookmark = this.#curatedFor(address) ?? kept;
    const ownName = initial ? '' : bookmark.name;
    return {
      bookmark: bookmark.copyWith({ name: name.trim() || ownName || BrowserUrl.hostOf(address) }),
      isLoading: isRead && metadata === null,
    };
  }

  override close(): void {
    this.#cancelTimer();
    super.close();
  }

  #curatedFor(address: string): BrowserBookmark | null {
    const { curatedFor, initial } = this.#options;
    return (!initial && curatedFor?.(address)) || null;
  }

  /** A page is read when it is new here, and the app knows nothing about it. */
  #readsPage(address: string): boolean {
    const { initial } = this.#options;
    return initial
      ? !initial.curated && address !== addressIn(initial.url)
      : this.#curatedFor(address) === null;
  }

  #followAddress(read: (address: string) => void): void {
    const { address } = this.state;
    if (address === null) {
      return;
    }
    const curated = this.#curatedFor(address);
    if (curated) {
      this.#fillName(curated.name);
    } else if (this.#readsPage(address)) {
      read(address);
    }
  }

  #fillName(name: string): void {
    if (!this.#isNameTyped && name !== '') {
      this.#filledName = name;
      this.emit(this.state.copyWith({ name }));
    }
  }

  async #read(address: string): Promise<BookmarkMetadata> {
    const reading = this.#options.load(address).catch(() => BookmarkMetadata.empty);
    this.#reading = reading;
    const metadata = await reading;
    // Another address may stand there by now.
    if (this.#reading === reading) {
      this.#reading = null;
      this.emit(this.state.copyWith({ metadata }));
      this.#fillName(metadata.name);
    }
    return metadata;
  }

  async #metadataFor(address: string): Promise<BookmarkMetadata> {
    if (this.state.metadata) {
      return this.state.metadata;
    }
    this.#cancelTimer();
    this.emit(this.state.copyWith({ isSaving: true }));
    return withTimeLimit(this.#reading ?? this.#read(address), longestWaitMs, () => BookmarkMetadata.empty);
  }
}

function addressIn(text: string): string | null {
  return BrowserUrl.normalize(text)?.href ?? null;
}
