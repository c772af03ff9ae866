import type { DeviceClock } from '#/platform/clock/device_clock';
import { token } from '#/toolkit/locator';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';

const lastOfAnyWalletKey = 'backup_prompt_last_any_shown';

const hourMs = 3_600_000;
const walletIntervalMs = 14 * 24 * hourMs;
const anyWalletIntervalMs = 24 * hourMs;

/** When the user was last asked to back up a seed, so that nobody is asked too often. */
export class BackupPromptStore {
  readonly #preferences: AppPreferences;
  readonly #clock: Pick<DeviceClock, 'now'>;

  constructor(preferences: AppPreferences, clock: Pick<DeviceClock, 'now'>) {
    this.#preferences = preferences;
    this.#clock = clock;
  }

  /** The wallet's first prompt needn't wait for `capAllows`. */
  isFirst(walletId: string): boolean {
    return this.#preferences.getInt(keyOf(walletId)) === null;
  }

  isDue(walletId: string): boolean {
    return this.#hasPassed(keyOf(walletId), walletIntervalMs);
  }

  /** False for a day after any wallet's prompt. */
  get capAllows(): boolean {
    return this.#hasPassed(lastOfAnyWalletKey, anyWalletIntervalMs);
  }

  /** Both writes begin at once: after a wait the preferences may be those of another profile. */
  async markShown(walletId: string): Promise<void> {
    const now = this.#clock.now();
    await Promise.all([
      this.#preferences.setInt(keyOf(walletId), now),
      this.#preferences.setInt(lastOfAnyWalletKey, now),
    ]);
  }

  /** A time in the future is from before the clock was set back, and counts as long ago. */
  #hasPassed(key: StoredKey, interval: number): boolean {
    const shownAt = this.#preferences.getInt(key);
    const age = shownAt === null ? interval : this.#clock.now() - shownAt;
    return age < 0 || age >= interval;
  }
}

function keyOf(walletId: string): StoredKey {
  return `backup_prompt_last_shown_${walletId}`;
}

export const backupPromptStoreToken = token<BackupPromptStore>('BackupPromptStore');
