import { AppLogger } from '../../utils/logger';
import type { StallWatchdog } from './stall_watchdog';

const failuresToAct = 5;
const mostFailovers = 2;

/** Decides what follows when the engine doesn't tell its status. */
export class StatusReadFailures {
  readonly #watchdog: StallWatchdog;
  #count = 0;
  #failovers = 0;

  constructor(watchdog: StallWatchdog) {
    this.#watchdog = watchdog;
  }

  /** A status has been read. */
  clear(): void {
    this.#count = 0;
    this.#failovers = 0;
  }

  /** Whether people are to be told. Until then the last status stays. */
  note(message: string, error: unknown): boolean {
    this.#count += 1;
    if (this.#count < failuresToAct) {
      AppLogger.w(
        `Zano sync status read failed transiently (${this.#count}/${failuresToAct}), keeping last status: ${message}`,
      );
      return false;
    }
    if (this.#watchdog.isRecovering) {
      return false;
    }
    if (this.#watchdog.isRestoreAtStart) {
      void this.#watchdog.suspectNode(message);
    } else if (this.#failovers < mostFailovers) {
      this.#failovers += 1;
      this.#count = 0;
      AppLogger.w(
        `Zano status reads failed for ${failuresToAct} consecutive polls (${message}) — failing over to another node (attempt ${this.#failovers}/${mostFailovers})`,
      );
      void this.#watchdog.failOver();
      return false;
    }
    AppLogger.e(`Zano sync status read failed: ${message}`, error);
    return true;
  }
}
