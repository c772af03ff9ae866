import { MemoryPreferences } from './memory_preferences';
import type { PreferenceEntry } from './preferences_host';

/** Preferences for tests. What was made durable is in `saved`, ready for the next "start of the app". */
export class FakePreferences extends MemoryPreferences {
  readonly saved: Map<string, PreferenceEntry>;
  /** Answers the error that a write of this key meets, or null to let it pass. */
  fail: (key: string) => Error | null = () => null;
  readonly #unsaved = new Map<string, PreferenceEntry | null>();

  constructor(saved: Iterable<readonly [string, PreferenceEntry]> = []) {
    const entries = new Map(saved);
    super(entries);
    this.saved = entries;
  }

  protected async keep(key: string, entry: PreferenceEntry | null): Promise<void> {
    this.#unsaved.set(key, entry);
    const error = this.fail(key);
    if (error) {
      throw error;
    }
    for (const [name, value] of this.#unsaved) {
      if (value) {
        this.saved.set(name, value);
      } else {
        this.saved.delete(name);
      }
    }
    this.#unsaved.clear();
  }
}
