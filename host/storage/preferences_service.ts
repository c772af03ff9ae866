import { join } from 'node:path';
import type { PreferenceEntry, PreferencesHost } from '#/platform/preferences/preferences_host';
import { Turns } from '#/toolkit/turns';
import { EntryFile } from '../page/entry_file';
import type { HostEnvironment, HostService } from '../services/host_service';

export function createPreferencesService({ dataFolder, log }: HostEnvironment): HostService<PreferencesHost> {
  const store = new PreferenceStore(new EntryFile(join(dataFolder, 'preferences.entries'), log));
  // Begun before the page asks for it; a failure is met again, and reported, when the page does.
  store.load().catch(() => {});
  return {
    connect: () => ({
      load: () => store.load(),
      write: (key, entry) => store.write(key, entry),
    }),
    close: () => store.close(),
  };
}

/**
 * Every save writes all entries, so the writes that arrive while one save runs share the next. A change
 * whose save failed stays in memory, here as in the page, and becomes durable with the next save.
 */
class PreferenceStore {
  readonly #file: EntryFile<PreferenceEntry>;
  readonly #saves = new Turns();
  #loading: Promise<Map<string, PreferenceEntry>> | null = null;
  #waitingSave: Promise<void> | null = null;

  constructor(file: EntryFile<PreferenceEntry>) {
    this.#file = file;
  }

  load(): Promise<Map<string, PreferenceEntry>> {
    this.#loading ??= this.#file.load().catch((error) => {
      this.#loading = null;
      throw error;
    });
    return this.#loading;
  }

  async write(key: string, entry: PreferenceEntry | null): Promise<void> {
    const entries = await this.load();
    if (entry) {
      entries.set(key, entry);
    } else {
      entries.delete(key);
    }
    this.#waitingSave ??= this.#saves.take(() => {
      this.#waitingSave = null;
      return this.#file.save(entries);
    });
    return this.#waitingSave;
  }

  async close(): Promise<void> {
    // Writes that wait for the load come before this.
    await this.load().catch(() => {});
    await this.#saves.settled();
  }
}
