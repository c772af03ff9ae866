import type { HostLink } from '../host_link';
import { MemoryPreferences } from './memory_preferences';
import type { PreferenceEntry, PreferencesHost } from './preferences_host';

export class HostPreferences extends MemoryPreferences {
  readonly #host: PreferencesHost;

  private constructor(entries: ReadonlyMap<string, PreferenceEntry>, host: PreferencesHost) {
    super(entries);
    this.#host = host;
  }

  /** Comes before everything that reads a preference. */
  static async load({ services }: HostLink): Promise<HostPreferences> {
    return new HostPreferences(await services.preferences.load(), services.preferences);
  }

  protected keep(key: string, entry: PreferenceEntry | null): Promise<void> {
    return this.#host.write(key, entry);
  }
}
