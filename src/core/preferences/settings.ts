import { choice, coinFlag, flag, profileFlag, text, walletFlag, walletText } from './setting';

/**
 * Everything that the user can set: under which key it is stored, what counts until then, and whether it travels with
 * a backup. `storedKeys` and the backup take it from here. Installed apps hold their data under these keys, and
 * backups name them, so a key never changes.
 */
export const settings = {
  // The app has one theme and one language. What another version stored of them goes from device to device.
  theme: choice('theme_mode', ['system', 'light', 'dark'], { otherwise: 'system', travels: true }),
  language: text('locale', { otherwise: '', travels: true }),

  haptics: flag('haptics_enabled', { otherwise: true, travels: true }),
  sendUnit: choice('send_amount_denomination_v1', ['crypto', 'fiat'], { otherwise: 'crypto', travels: true }),
  swapRate: choice('swap_rate_type_v1', ['fixed', 'float'], { otherwise: 'float', travels: true }),
  swapUnit: choice('swap_amount_denomination_v1', ['crypto', 'fiat'], { otherwise: 'crypto', travels: true }),
  previewsUk: profileFlag('store_region_uk_preview_v1', { otherwise: false, travels: false }),

  hidesUnknownTokens: coinFlag('token_spam_filter_', { otherwise: true, travels: true }),
  hidesDust: coinFlag('hide_dust_', { otherwise: true, travels: true }),

  sharesNotes: walletFlag('shared_notes_enabled_', { otherwise: false }),
  notesAuthor: walletText('shared_notes_author_', { otherwise: '' }),
};

type AnySetting = (typeof settings)[keyof typeof settings];
type KeyOf<Owner> = Extract<AnySetting, { readonly owner: Owner }>['key'];

export function settingKeys<Owner extends AnySetting['owner']>(owner: Owner): KeyOf<Owner>[] {
  return Object.values(settings)
    .filter((setting) => setting.owner === owner)
    .map(({ key }) => key as KeyOf<Owner>);
}
