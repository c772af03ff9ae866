import { join } from 'node:path';
import type { PreferenceEntry, PreferencesHost } from '#/platform/preferences/preferences_host';
import { Turns } from '#/toolkit/turns';
import type { HostEnvironment, HostService } from '../services/host_service';
import { EntryFile } from './entry_file';

export function createPreferencesService(environment: HostEnvironment): HostService<PreferencesHost> {
  const store = new PreferenceStore(
    new EntryFile(join(environment.dataFolder, 'preferences.entries'), environment),
    environment.log,
  );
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
  readonly #log: HostEnvironment['log'];
  readonly #saves = new Turns();
  #loading: Promise<Map<string, PreferenceEntry>> | null = null;
  #waitingSave: Promise<void> | null = null;

  constructor(file: EntryFile<PreferenceEntry>, log: HostEnvironment['log']) {
    this.#file = file;
    this.#log = log;
  }

  load(): Promise<Map<string, PreferenceEntry>> {
    this.#loading ??= this.#loadOrBeginAnew().catch((error) => {
      this.#loading = null;
      throw error;
    });
    return this.#loading;
  }

  /** The app finds every wallet without its preferences. Over damaged ones it could not start at all. */
  async #loadOrBeginAnew(): Promise<Map<string, PreferenceEntry>> {
    try {
      return await this.#file.load();
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'Damaged') {
        throw error;
      }
      this.#log.warn(`Preferences: ${(error as Error).message}. They are set aside, and new ones begin.`);
      await this.#file.setAside();
      return new Map();
    }
  }

  async write(key: string, entry: PreferenceEntry | null): Promise<void> {
    if (typeof key !== 'string' || (entry && !isEntry(entry))) {
      throw new TypeError('A preference of this kind can not be kept.');
    }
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

/** One that can't be written would keep all others from being saved, too. */
function isEntry({ kind, value }: PreferenceEntry): boolean {
  switch (kind) {
    case 'bool':
      return typeof value === 'boolean';
    case 'int':
    case 'double':
      return Number.isFinite(value);
    case 'string':
      return typeof value === 'string';
    case 'stringList':
      return Array.isArray(value) && value.every((text) => typeof text === 'string');
    default:
      return false;
  }
}
