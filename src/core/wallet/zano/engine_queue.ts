import { withTimeLimit } from '#/toolkit/timers';
import { AppLogger } from '../../utils/logger';
import { engineLimits } from './engine_limits';

/**
 * Runs what opens, closes or stops wallets one after the other. Work that holds up the queue for too long goes on and
 * still answers its own caller, but the next starts beside it.
 */
export class EngineQueue {
  #tail: Promise<void> = Promise.resolve();

  run<T>(body: () => Promise<T>): Promise<T> {
    const result = this.#tail.then(body);
    const ended = result.then(
      () => {},
      () => {}, // The caller is told.
    );
    this.#tail = withTimeLimit(ended, engineLimits.queue, () => {
      AppLogger.w('Zano engine queue: an operation takes too long; the next one no longer waits for it.');
    });
    return result;
  }
}
