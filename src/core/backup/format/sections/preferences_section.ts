import { isJsonInteger } from '../json/json_numbers';
import { SectionCodec } from './section_codec';

type PreferenceType = 'bool' | 'string' | 'int';

const isOfType: Readonly<Record<PreferenceType, (value: unknown) => boolean>> = {
  bool: (value) => typeof value === 'boolean',
  string: (value) => typeof value === 'string',
  int: isJsonInteger,
};

const units = ['crypto', 'fiat'];

/**
 * What every version of the app takes. A setting that gets a new value gets a new key for it, or older versions refuse
 * the whole backup: so this doesn't follow from the settings.
 */
const types: ReadonlyMap<string, PreferenceType> = new Map([
  ['theme_mode', 'string'],
  ['locale', 'string'],
  ['haptics_enabled', 'bool'],
  ['send_amount_denomination_v1', 'string'],
  ['swap_rate_type_v1', 'string'],
  ['swap_amount_denomination_v1', 'string'],
]);

const values: ReadonlyMap<string, readonly unknown[]> = new Map([
  ['theme_mode', ['system', 'light', 'dark']],
  ['send_amount_denomination_v1', units],
  ['swap_rate_type_v1', ['fixed', 'float']],
  ['swap_amount_denomination_v1', units],
]);

/** A coin's name follows. */
const flagsOfCoins = ['token_spam_filter_', 'hide_dust_'];

export const preferencesSection = new SectionCodec('preferences', {
  fields: ['type', 'value'],
  check(preference) {
    preference.requireOneOf('type', Object.keys(isOfType));
    const { type, value } = preference.data;
    if (!isOfType[type as PreferenceType](value)) {
      preference.refuse(`value does not match type ${type}`);
    }
    const expected = expectedTypeFor(preference.id);
    if (expected !== null && expected !== type) {
      preference.refuse(`expected type ${expected}`);
    }
    const allowed = values.get(preference.id);
    if (allowed && !allowed.includes(value)) {
      preference.refuse(`value must be one of ${allowed.join('/')}`);
    }
  },
});

/** Null: any type will do. */
export function expectedTypeFor(key: string): PreferenceType | null {
  return types.get(key) ?? (flagsOfCoins.some((beginning) => key.startsWith(beginning)) ? 'bool' : null);
}
