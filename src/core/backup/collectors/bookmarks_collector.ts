/*
 * Moves the bookmarks of one chain between the browser's store and the section that the codec
 * names. Reading starts from the raw JSON, so that a row which doesn't parse still shows up under
 * its id. Writing and deleting take the parsed rows and replace the list as a whole.
 */
import { BrowserBookmark } from '../../browser/browser_bookmark';
import type { BrowserBookmarkStore } from '../../browser/browser_bookmark_store';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import type { SectionCodec } from '../format/sections/section_codec';
import { InstantStoreCollector } from './instant_store_collector';

/** The bookmarks of one chain that aren't the app's own. Where a site's icon lies is looked up again elsewhere. */
export class BookmarksCollector extends InstantStoreCollector {
  readonly #store: BrowserBookmarkStore;

  constructor(
    store: BrowserBookmarkStore,
    readonly codec: SectionCodec,
  ) {
    super();
    this.#store = store;
  }

  protected held(): RecordData {
    // A row without a text id is left out, as there is nothing to name its record by.
    return new Map(
      this.#store.storedJson.flatMap((json) =>
        isJsonObject(json) && typeof json.id === 'string' ? [[json.id, dataOf(json)] as const] : [],
      ),
    );
  }

  protected override refusal({ data, id }: LiveRecord): string | null {
    return this.#store.refusalOf({ id, url: String(data.url) });
  }

  protected write({ data, id }: LiveRecord): Promise<void> {
    const rows = this.#store.storedRows;
    // For a new bookmark this is -1: rows[-1] is undefined, so iconUrl becomes null and the
    // bookmark goes to the end. A known one keeps its place, and its icon too if the address is
    // the same.
    const place = rows.findIndex((row) => row.id === id);
    const url = String(data.url);
    const bookmark = new BrowserBookmark({
      id,
      name: String(data.name),
      url,
      description: String(data.description),
      iconAsset: typeof data.iconAsset === 'string' ? data.iconAsset : null,
      iconUrl: rows[place]?.url === url ? rows[place].iconUrl : null,
      curated: data.curated === true,
      createdAt: Number(data.createdAtMs),
    });
    return this.#store.replaceStoredRows(place < 0 ? [...rows, bookmark] : rows.with(place, bookmark));
  }

  protected delete(recordId: string): Promise<void> {
    return this.#store.replaceStoredRows(this.#store.storedRows.filter(({ id }) => id !== recordId));
  }
}

/** One that can't be read stays as it is: the section refuses it, and then it isn't taken for deleted. */
function dataOf(json: JsonObject): JsonObject {
  try {
    // A missing iconAsset is left out of the record and not written as null; write turns its
    // absence back into null.
    const { name, url, description, iconAsset, curated, createdAt } = BrowserBookmark.fromJson(json);
    return { name, url, description, ...(iconAsset && { iconAsset }), curated, createdAtMs: createdAt };
  } catch {
    return json;
  }
}
