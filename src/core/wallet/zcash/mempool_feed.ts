import type { ZcashMempoolMessage } from '#/platform/engines/zcash_calls';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { AppLogger } from '../../utils/logger';
import type { ZcashSession } from './zcash_session';

const firstRetryMs = 15_000;
const longestRetryMs = 120_000;
/** Blocks, and passes without any tip, that a feed may miss. */
const missedLimit = 3;

interface MempoolFeedParts {
  /** Null while the wallet is not open. */
  readonly session: () => ZcashSession | null;
  readonly onMessage: (message: ZcashMempoolMessage) => void;
}

/** Watches the mempool of the wallet's server, and begins anew when it breaks off or falls silent. */
export class MempoolFeed {
  readonly #parts: MempoolFeedParts;
  #isWanted = false;
  #cancelWatch: Cancel | null = null;
  #cancelRetry: Cancel = () => {};
  #retryMs = firstRetryMs;
  #tip = 0;
  #passesWithoutTip = 0;

  constructor(parts: MempoolFeedParts) {
    this.#parts = parts;
  }

  start(): void {
    this.#isWanted = true;
    this.#open();
  }

  stop(): void {
    this.#isWanted = false;
    this.#close();
  }

  /** At the server that the session has now. */
  reopen(): void {
    this.#close();
    this.#open();
  }

  /** A pass has seen the chain's tip. */
  check(chainTip: number): void {
    if (!this.#cancelWatch) {
      return;
    }
    if (this.#tip === 0) {
      this.#passesWithoutTip += 1;
    }
    const missed = this.#tip === 0 ? this.#passesWithoutTip : chainTip - this.#tip;
    if (missed > missedLimit) {
      AppLogger.w(`Zcash mempool feed is stale (feed tip ${this.#tip}, chain ${chainTip}); reopening it`);
      this.reopen();
    }
  }

  #open(): void {
    const session = this.#parts.session();
    if (!this.#isWanted || this.#cancelWatch || !session || session.hasEnded) {
      return;
    }
    this.#cancelRetry();
    this.#tip = 0;
    this.#passesWithoutTip = 0;
    this.#cancelWatch = session.watchMempool(
      (message) => {
        if (message.kind === 'height') {
          this.#tip = message.height;
          this.#passesWithoutTip = 0;
          this.#retryMs = firstRetryMs;
        }
        this.#parts.onMessage(message);
      },
      (error) => {
        AppLogger.d(error ? `Zcash mempool feed failed: ${error}` : 'Zcash mempool feed ended');
        this.#cancelWatch = null;
        this.#retry();
      },
    );
  }

  #retry(): void {
    this.#cancelRetry = startTimer(this.#retryMs, () => this.#open());
    this.#retryMs = Math.min(2 * this.#retryMs, longestRetryMs);
  }

  #close(): void {
    this.#cancelRetry();
    this.#cancelWatch?.();
    this.#cancelWatch = null;
  }
}
