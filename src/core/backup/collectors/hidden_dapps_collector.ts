/*
 * Records which suggestions are hidden, by id alone: a record means hidden, and its removal means
 * shown again. Reads and both kinds of change go straight to one bookmark store, and the codec
 * comes from outside.
 */
import type { BrowserBookmarkStore } from '../../browser/browser_bookmark_store';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import type { SectionCodec } from '../format/sections/section_codec';
import { InstantStoreCollector } from './instant_store_collector';

/** Which of a chain's suggested web apps the user has removed. */
export class HiddenDappsCollector extends InstantStoreCollector {
  readonly #store: BrowserBookmarkStore;

  constructor(
    store: BrowserBookmarkStore,
    readonly codec: SectionCodec,
  ) {
    super();
    this.#store = store;
  }

  protected held(): RecordData {
    // The id says it all, so the data stays empty.
    return new Map(this.#store.hiddenIds.map((id) => [id, {}]));
  }

  protected write({ id }: LiveRecord): Promise<void> {
    return this.#store.setHidden(id, true);
  }

  protected delete(recordId: string): Promise<void> {
    return this.#store.setHidden(recordId, false);
  }
}
