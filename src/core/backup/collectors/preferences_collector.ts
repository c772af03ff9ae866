/*
 * Backs up the settings that travel between devices, one record per stored key with its type and
 * value. A map of those settings, made once, decides what is read, which arriving ids are accepted
 * and how a value is written back. Deletion goes straight to the preferences by key.
 */
import type { AppPreferences, StoredKey } from '../../preferences/stored_keys';
import { travellingSettings } from '../../preferences/travelling_settings';
import type { JsonObject } from '../../utils/json_object';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { preferencesSection } from '../format/sections/preferences_section';
import { isCoinOfBuild1 } from './coins_of_records';
import { InstantStoreCollector } from './instant_store_collector';

/** The settings that a user has alike on all devices. */
export class PreferencesCollector extends InstantStoreCollector {
  readonly codec = preferencesSection;
  readonly #preferences: AppPreferences;
  readonly #settings = new Map(travellingSettings().map((setting) => [setting.key, setting]));

  constructor(preferences: AppPreferences) {
    super();
    this.#preferences = preferences;
  }

  /** Those of all coins since then have the coin's name at the end. */
  override keptByWriterBuild1({ id }: LiveRecord): boolean {
    // For hide_dust_tron the coin is tron, which then has to be one that build knew; for locale
    // nothing matches, coin is undefined and the key alone decides.
    const [, coin] = /^(?:token_spam_filter|hide_dust)_(.*)$/.exec(id) ?? [];
    return this.#settings.has(id) && (coin === undefined || isCoinOfBuild1(coin));
  }

  protected held(): RecordData {
    const records = new Map<string, JsonObject>();
    for (const [key, setting] of this.#settings) {
      // A setting that was never stored gets no record, so a mere default isn't sent to other
      // devices as a choice.
      if (this.#preferences.containsKey(key as StoredKey)) {
        const value = setting.stored(this.#preferences);
        // The section takes nothing without a value, and so leaves alone what another version has stored.
        records.set(key, { type: typeof value === 'boolean' ? 'bool' : 'string', value });
      }
    }
    return records;
  }

  protected override refusal({ id }: LiveRecord): string | null {
    return this.#settings.has(id) ? null : 'unknown preference';
  }

  protected async write({ data, id }: LiveRecord): Promise<void> {
    const { value } = data;
    if (typeof value === 'boolean' || typeof value === 'string') {
      await this.#settings.get(id)?.write(this.#preferences, value);
    }
  }

  protected delete(recordId: string): Promise<void> {
    return this.#preferences.remove(recordId as StoredKey);
  }
}
