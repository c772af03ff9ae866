/*
 * Guards the stored form of the settings against changes that would lose the data of installed
 * apps. One test reads a disk of an earlier version through two profiles and writes the values
 * back; the other checks which settings a backup takes, and under which keys.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { ProfilePreferences } from '../profile/profile_preferences';
import type { Setting } from './setting';
import { settings } from './settings';
import type { StoredKey } from './stored_keys';
import { travellingSettings } from './travelling_settings';

/**
 * The second profile's id. Its own keys begin with "profile." and this id, while those of 'real'
 * have no prefix.
 */
const decoy = '0123456789ab';

/** As installed apps have it on their disks. */
const stored = () =>
  new FakePreferences([
    ['haptics_enabled', { kind: 'bool', value: false }],
    ['hide_dust_solana', { kind: 'bool', value: false }],
    ['token_spam_filter_bitcoinCash', { kind: 'bool', value: false }],
    ['send_amount_denomination_v1', { kind: 'string', value: 'fiat' }],
    ['theme_mode', { kind: 'string', value: 'sepia' }],
    ['store_region_uk_preview_v1', { kind: 'bool', value: true }],
    ['shared_notes_enabled_zano_1', { kind: 'bool', value: true }],
    [`profile.${decoy}.shared_notes_author_zano_1`, { kind: 'string', value: 'Ann' }],
  ]);

// The last two columns are what each profile reads. A device setting is the same for both. One of
// a coin, profile or wallet that is stored without prefix belongs to 'real', so the decoy gets the
// default: hide_dust_solana is false for the one and true for the other.
test.each<
  [name: string, Setting<boolean | string, StoredKey>, real: boolean | string, decoy: boolean | string]
>([
  ['haptics', settings.haptics, false, false],
  ['a filter of one coin', settings.hidesDust.of(CoinType.solana), false, true],
  ['the same of another coin', settings.hidesDust.of(CoinType.zano), true, true],
  ['a coin of two words', settings.hidesUnknownTokens.of(CoinType.bitcoinCash), false, true],
  ['a choice', settings.sendUnit, 'fiat', 'fiat'],
  ['a choice that no version offers', settings.theme, 'system', 'system'],
  ['nothing', settings.swapRate, 'float', 'float'],
  ['the preview of a region', settings.previewsUk, true, false],
  ["a wallet's switch", settings.sharesNotes.of('zano_1'), true, false],
  ["a wallet's text", settings.notesAuthor.of('zano_1'), '', 'Ann'],
])(
  '%s, stored by an earlier version, is read by each profile and kept where it was',
  async (_, setting, ...read) => {
    const disk = stored();
    const profiles = ['real', decoy].map((id) => new ProfilePreferences(disk, () => id));
    expect(profiles.map((preferences) => setting.read(preferences))).toEqual(read);
    // A copy, as writing changes the disk. A setting that wrote under another key than it reads
    // would leave an additional entry.
    const before = [...disk.saved];
    for (const preferences of profiles) {
      const value = setting.stored(preferences);
      // Null means nothing usable is stored, as with 'sepia' for the theme. Writing a default
      // there would change the disk.
      if (value !== null) {
        await setting.write(preferences, value);
      }
    }
    expect([...disk.saved]).toEqual(before);
  },
);

test('a backup finds what travels, under the names that other devices know', () => {
  const travelling = travellingSettings();
  const coins = ['zano', 'monero', 'bitcoin', 'ethereum', 'zcash', 'tron', 'bitcoinCash', 'solana'];
  expect(travelling.map(({ key }) => key)).toEqual([
    'theme_mode',
    'locale',
    'haptics_enabled',
    'send_amount_denomination_v1',
    'swap_rate_type_v1',
    'swap_amount_denomination_v1',
    ...coins.map((coin) => `token_spam_filter_${coin}`),
    ...coins.map((coin) => `hide_dust_${coin}`),
  ]);
  const preferences = stored();
  // Settings without a stored value drop out, but false stays, as ?? replaces only null and
  // undefined. What is left is haptics, the send unit, the token filter of bitcoinCash and the
  // dust filter of solana.
  expect(travelling.flatMap((setting) => setting.stored(preferences) ?? [])).toEqual([
    false,
    'fiat',
    false,
    false,
  ]);
});
