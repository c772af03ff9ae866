import type { Preferences } from '#/platform/preferences/preferences';
import { token } from '#/toolkit/locator';

/** Whether the user wants no more offers of an alias for a wallet. */
export class AliasBannerStore {
  readonly #preferences: Preferences;

  constructor(preferences: Preferences) {
    this.#preferences = preferences;
  }

  isDismissed(walletId: string): boolean {
    return this.#preferences.getBool(keyOf(walletId)) ?? false;
  }

  dismiss(walletId: string): Promise<void> {
    return this.#preferences.setBool(keyOf(walletId), true);
  }
}

function keyOf(walletId: string): string {
  return `alias_banner_dismissed_${walletId}`;
}

export const aliasBannerStoreToken = token<AliasBannerStore>('AliasBannerStore');
