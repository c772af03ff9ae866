/*
 * Keeps one flag for each wallet id in the app's preferences, so a dismissal for one wallet leaves
 * the others alone.
 */
import { token } from '#/toolkit/locator';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';

/** Whether the user wants no more offers of an alias for a wallet. */
export class AliasBannerStore {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  isDismissed(walletId: string): boolean {
    // A wallet with nothing stored counts as not dismissed.
    return this.#preferences.getBool(keyOf(walletId)) ?? false;
  }

  dismiss(walletId: string): Promise<void> {
    return this.#preferences.setBool(keyOf(walletId), true);
  }
}

function keyOf(walletId: string): StoredKey {
  return `alias_banner_dismissed_${walletId}`;
}

export const aliasBannerStoreToken = token<AliasBannerStore>('AliasBannerStore');
