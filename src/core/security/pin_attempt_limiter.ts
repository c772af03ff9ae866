import type { DeviceClock } from '#/platform/clock/device_clock';
import { AuthException, PinRetryLaterException } from '../error/exceptions';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { formatPinAttempts, maxPinFailures, parsePinAttempts } from './pin_attempt_state';
import { secretsTrouble } from './secrets_trouble';

/** Where the count of failures outlives the app. */
export interface PinAttemptStore {
  read(): Promise<string | null>;
  write(state: string): Promise<void>;
  clear(): Promise<void>;
}

/** Gives what the PIN opens, or null when it opens nothing. */
export type PinCheck<T> = () => Promise<T | null>;

const longestWait = 30_000;

/**
 * Every check of a PIN runs through here, one at a time. An attempt is counted and stored before its check and taken
 * back only by a right PIN, so that ending the app in between wins no free guess. From the fifth failure on there is a
 * wait before the next check. Times are milliseconds.
 */
export class PinAttemptLimiter {
  readonly #store: PinAttemptStore;
  readonly #clock: DeviceClock;
  #loaded = false;
  /** The store failed at last, so the most failures are assumed. */
  #failedClosed = false;
  /** Why it did, in a sentence for the user. */
  #trouble: string | null = null;
  #failures = 0;
  /** On the clock; no check runs before it. */
  #deadline = Number.NEGATIVE_INFINITY;
  /** Resolves when the check or credential change that runs now has ended. */
  #inProgress: Promise<void> | null = null;

  constructor(store: PinAttemptStore, clock: DeviceClock) {
    this.#store = store;
    this.#clock = clock;
  }

  /** The time until the next check may run. */
  get retryAfter(): number {
    const wait = Math.ceil(this.#deadline - this.#clock.elapsed());
    return Math.min(Math.max(wait, 0), longestWait);
  }

  /** A match clears the failures. Throws an `AuthException` when the check can't run now or fails. */
  verify<T>(check: PinCheck<T>): Promise<T | null> {
    return this.#attempt(check, { keepCharge: false });
  }

  /** Like `verify`, but a match counts as a failure too: for asking whether a new PIN is taken already. */
  consume<T>(check: PinCheck<T>): Promise<T | null> {
    return this.#attempt(check, { keepCharge: true });
  }

  /** Changes PINs while no check runs; waits for the one that does. */
  async replaceCredentials(write: () => Promise<void>, { resetBudget = true } = {}): Promise<void> {
    while (this.#inProgress) {
      await this.#inProgress;
    }
    await this.#runAlone(async () => {
      await write();
      if (resetBudget) {
        await this.#reset();
      }
    });
  }

  async #attempt<T>(check: PinCheck<T>, { keepCharge }: { keepCharge: boolean }): Promise<T | null> {
    if (this.#inProgress) {
      throw new AuthException('A PIN check is already in progress. Please try again.');
    }
    return this.#runAlone(async () => {
      await this.#load();
      this.#requireReady();
      await this.#charge();
      const match = await this.#check(check);
      if (match !== null && !keepCharge) {
        await this.#reset();
      }
      return match;
    });
  }

  async #runAlone<T>(work: () => Promise<T>): Promise<T> {
    const { promise, resolve } = Promise.withResolvers<void>();
    this.#inProgress = promise;
    try {
      return await work();
    } finally {
      this.#inProgress = null;
      resolve();
    }
  }

  async #load(): Promise<void> {
    if (this.#loaded) {
      return;
    }
    this.#loaded = true;
    try {
      this.#failures = parsePinAttempts(await this.#store.read());
    } catch (error) {
      this.#failClosed(error);
    }
    this.#startWait();
  }

  #requireReady(): void {
    const wait = this.retryAfter;
    if (wait > 0) {
      throw new PinRetryLaterException(wait, this.#trouble);
    }
  }

  async #charge(): Promise<void> {
    this.#failures = Math.min(this.#failures + 1, maxPinFailures);
    try {
      await this.#store.write(formatPinAttempts(this.#failures));
      this.#recover();
    } catch (error) {
      const knownBefore = this.#failedClosed;
      this.#failClosed(error);
      if (!knownBefore) {
        this.#startWait();
        this.#requireReady();
      }
    }
  }

  async #check<T>(check: PinCheck<T>): Promise<T | null> {
    try {
      const match = await check();
      this.#startWait();
      return match;
    } catch (error) {
      AppLogger.w(`PinAttemptLimiter: check failed: ${errorType(error)}`);
      this.#startWait();
      const trouble = secretsTrouble(error);
      throw trouble === null
        ? new AuthException('Unable to check your PIN. Please try again.')
        : new PinRetryLaterException(this.retryAfter, trouble);
    }
  }

  async #reset(): Promise<void> {
    this.#loaded = true;
    this.#failures = 0;
    this.#deadline = Number.NEGATIVE_INFINITY;
    try {
      await this.#store.clear();
      this.#recover();
    } catch (error) {
      this.#failClosed(error);
    }
  }

  #failClosed(error: unknown): void {
    AppLogger.w(`PinAttemptLimiter: failing closed: ${errorType(error)}`);
    this.#failedClosed = true;
    this.#trouble = secretsTrouble(error);
    this.#failures = maxPinFailures;
  }

  #recover(): void {
    this.#failedClosed = false;
    this.#trouble = null;
  }

  #startWait(): void {
    this.#deadline = this.#clock.elapsed() + waitAfter(this.#failures);
  }
}

function waitAfter(failures: number): number {
  return failures < 5 ? 0 : Math.min(1000 * 2 ** (failures - 5), longestWait);
}
