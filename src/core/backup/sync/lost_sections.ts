/*
 * Translates the stores that are noted as lost into the names of the backup sections they held.
 * The note lies in the preferences and is read anew on each use of `names`. After `forget` a
 * missing record can't be told from a deleted one any more.
 */
import type { AppPreferences } from '../../preferences/stored_keys';
import { type LostStore, lostStoresKey } from '../../storage/note_lost_store';
import type { CollectorSet } from '../collectors/collector_set';
import { walletNamesSection } from './wallet_names';

/**
 * 'preferences' is left out because `names` finds its sections by elimination. A section kept in
 * another store has to be listed here, or it counts as lost together with the preferences.
 */
const sectionsOf: Readonly<Record<Exclude<LostStore, 'preferences'>, readonly string[]>> = {
  contacts: ['contacts'],
  database: ['tx_notes', 'sent_recipients'],
};

/** Which sections have their data in stores that began anew: what is missing there was not deleted by the user. */
export class LostSections {
  readonly #preferences: Pick<AppPreferences, 'getStringList' | 'remove'>;
  readonly #collectors: CollectorSet;

  /** `preferences` are those of the real profile. */
  constructor(preferences: Pick<AppPreferences, 'getStringList' | 'remove'>, collectors: CollectorSet) {
    this.#preferences = preferences;
    this.#collectors = collectors;
  }

  get names(): ReadonlySet<string> {
    const lost = new Set(this.#preferences.getStringList(lostStoresKey) ?? []);
    const elsewhere = Object.entries(sectionsOf);
    const named = elsewhere.flatMap(([store, names]) => (lost.has(store) ? names : []));
    const apart = new Set(elsewhere.flatMap(([, names]) => names));
    const all = [...this.#collectors.collectors.map(({ codec }) => codec.name), walletNamesSection];
    // With only 'database' lost this gives tx_notes and sent_recipients. With only 'preferences'
    // lost it gives the names of the wallets and all collected sections but those two and
    // contacts.
    return new Set(lost.has('preferences') ? [...named, ...all.filter((name) => !apart.has(name))] : named);
  }

  async forget(): Promise<void> {
    await this.#preferences.remove(lostStoresKey);
  }
}
