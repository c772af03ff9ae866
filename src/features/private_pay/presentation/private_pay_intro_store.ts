/*
 * Keeps one flag in the app's preferences that says whether the introduction to Private Pay has
 * been seen; a flag that was never stored reads as false, and nothing here sets it back.
 */
import type { AppPreferences } from '#/core/preferences/stored_keys';
import { token } from '#/toolkit/locator';

const seenKey = 'private_pay_intro_seen_v1';

/** Whether somebody has been told on this device what Private Pay is. */
export class PrivatePayIntroStore {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  get seen(): boolean {
    return this.#preferences.getBool(seenKey) ?? false;
  }

  async markSeen(): Promise<void> {
    await this.#preferences.setBool(seenKey, true);
  }
}

export const privatePayIntroStoreToken = token<PrivatePayIntroStore>('PrivatePayIntroStore');
