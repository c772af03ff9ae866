import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Preferences } from '#/platform/preferences/preferences';

const snoozeMs = 7 * 24 * 3_600_000;

/** Remembers for each wallet that the user wants to hear of something a week later. */
export abstract class SnoozeStore {
  protected abstract readonly keyPrefix: string;
  readonly #preferences: Preferences;
  readonly #clock: Pick<DeviceClock, 'now'>;

  constructor(preferences: Preferences, clock: Pick<DeviceClock, 'now'>) {
    this.#preferences = preferences;
    this.#clock = clock;
  }

  snooze(walletId: string): Promise<void> {
    return this.#preferences.setInt(this.keyPrefix + walletId, this.#clock.now() + snoozeMs);
  }

  isSnoozed(walletId: string): boolean {
    const end = this.#preferences.getInt(this.keyPrefix + walletId);
    return end !== null && this.#clock.now() < end;
  }
}
