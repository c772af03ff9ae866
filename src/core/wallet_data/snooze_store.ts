import type { DeviceClock } from '#/platform/clock/device_clock';
import type { AppPreferences, WalletKeyPrefix } from '../preferences/stored_keys';

const snoozeMs = 7 * 24 * 3_600_000;

/** Remembers for each wallet that the user wants to hear of something a week later. */
export abstract class SnoozeStore {
  protected abstract readonly keyPrefix: WalletKeyPrefix;
  readonly #preferences: AppPreferences;
  readonly #clock: Pick<DeviceClock, 'now'>;

  constructor(preferences: AppPreferences, clock: Pick<DeviceClock, 'now'>) {
    this.#preferences = preferences;
    this.#clock = clock;
  }

  snooze(walletId: string): Promise<void> {
    return this.#preferences.setInt(`${this.keyPrefix}${walletId}`, this.#clock.now() + snoozeMs);
  }

  isSnoozed(walletId: string): boolean {
    const end = this.#preferences.getInt(`${this.keyPrefix}${walletId}`);
    const left = (end ?? 0) - this.#clock.now();
    // More than was asked for is from before the clock was set back.
    return left > 0 && left <= snoozeMs;
  }
}
