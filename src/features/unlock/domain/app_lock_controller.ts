import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { token } from '#/toolkit/locator';
import { BroadcastStream, type Stream } from '#/toolkit/stream';

/** Milliseconds in the background after which the return locks. */
const lockAfter = 120_000;

/** Ends the unlocked state when the app comes back after a long time in the background. */
export class AppLockController {
  readonly #session: WalletSessionManager;
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  readonly #lockedEvents = new BroadcastStream<void>();
  #backgroundedAt: number | null = null;

  constructor(session: WalletSessionManager, clock: Pick<DeviceClock, 'elapsed'>) {
    this.#session = session;
    this.#clock = clock;
  }

  /** One event for each lock; whoever listens leads to the unlock screen. */
  get onLocked(): Stream<void> {
    return this.#lockedEvents;
  }

  /** Stamps also while nothing is open: a wallet that is still opening may be by the time of the return. */
  background(): void {
    // A lock that is due stays due, also when the app was seen for a moment without being resumed.
    if (!this.isDue) {
      this.#backgroundedAt = this.#clock.elapsed();
    }
  }

  /** Answers whether the app locked now. */
  resume(): boolean {
    const isLockDue = this.isDue;
    this.#backgroundedAt = null;
    return isLockDue && this.lock();
  }

  /** Locks at once. False when there was nothing to lock. */
  lock(): boolean {
    this.#backgroundedAt = null;
    const { wallet, unlockedWith } = this.#session;
    // Also with nothing open: an unlock or a first create that still runs must not end in an open wallet.
    this.#session.lock();
    if (wallet === null && unlockedWith === 'nothing') {
      return false;
    }
    AppLogger.i('The app locked.');
    this.#lockedEvents.emit();
    return true;
  }

  /** Whether the next `resume` locks what is open. */
  get isDue(): boolean {
    if (this.#backgroundedAt === null) {
      return false;
    }
    const age = this.#clock.elapsed() - this.#backgroundedAt;
    return age < 0 || age >= lockAfter;
  }
}

export const appLockControllerToken = token<AppLockController>('AppLockController');
