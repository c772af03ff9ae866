import { jsonList } from '../utils/json_list';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import type { AppPreferences, StoredKey } from './stored_keys';

interface RecordKind<T> {
  readonly key: StoredKey;
  /** For texts that could not be read in full, so that no write destroys them. */
  readonly asideKey: StoredKey;
  /** Throws for what is no record. */
  readonly fromJson: (json: unknown) => T;
  /** Whose log lines these are. */
  readonly owner: string;
}

interface Reading<T> {
  readonly text: string;
  readonly records: readonly T[];
  readonly isDamaged: boolean;
}

/** A list of records in one preference. Reads are synchronous, and nothing that was ever stored is lost to a bad record. */
export class StoredRecords<T> {
  readonly #preferences: AppPreferences;
  readonly #kind: RecordKind<T>;
  #last: Reading<T> | null = null;

  constructor(preferences: AppPreferences, kind: RecordKind<T>) {
    this.#preferences = preferences;
    this.#kind = kind;
  }

  /** As stored. */
  get all(): readonly T[] {
    return this.#reading.records;
  }

  /** Shows in reads at once. Both writes begin before any wait: after one the preferences may be another profile's. */
  async write(records: readonly T[]): Promise<void> {
    const { asideKey, key } = this.#kind;
    const { isDamaged, text } = this.#reading;
    const aside = this.#preferences.getStringList(asideKey) ?? [];
    await Promise.all([
      isDamaged && this.#preferences.setStringList(asideKey, [...aside, text]),
      this.#preferences.setString(key, JSON.stringify(records)),
    ]);
  }

  get #reading(): Reading<T> {
    const text = this.#preferences.getString(this.#kind.key) ?? '';
    if (this.#last?.text !== text) {
      this.#last = this.#read(text);
    }
    return this.#last;
  }

  #read(text: string): Reading<T> {
    const { fromJson, owner } = this.#kind;
    const records: T[] = [];
    let isDamaged = false;
    const tryTo = (read: () => void, trouble: string) => {
      try {
        read();
      } catch (error) {
        isDamaged = true;
        AppLogger.w(`${owner}: ${trouble}: ${error}`);
      }
    };
    tryTo(() => {
      for (const json of jsonList(parseJson(text || '[]'))) {
        tryTo(() => records.push(fromJson(json)), 'skipping an unreadable record');
      }
    }, 'unreadable list');
    return { text, records, isDamaged };
  }
}
