import { withTimeLimit } from '#/toolkit/timers';
import type { CoinType } from '../coins/coin_type';
import { AppLogger } from '../utils/logger';
import { PhaseTimer } from '../utils/phase_timer';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';

/** Milliseconds that a dropped wallet gets to close before nobody waits for it any more. */
const closeTimeout = 25_000;

export type CloseKind = 'plain' | 'switch';

interface RunningClose {
  /** Null: the wallet couldn't say, so it may stand in the way of any other. */
  readonly coin: CoinType | null;
  readonly finished: Promise<void>;
}

/**
 * Closes the wallets that the session let go of, each at once and beside the others. Whoever opens a wallet waits
 * for those that would collide with it.
 */
export class DroppedWallets {
  readonly #running = new Set<RunningClose>();

  /** Resolves when all closes begun so far have finished. Null when none runs. */
  get pendingCloses(): Promise<void> | null {
    return this.#running.size === 0 ? null : finishOf([...this.#running]);
  }

  settledFor(coins: ReadonlySet<CoinType>): Promise<void> {
    return finishOf([...this.#running].filter(({ coin }) => coin === null || coins.has(coin)));
  }

  /** Never fails and never waits. A close that takes too long counts as finished. */
  close(wallet: LifecycleWallet, kind: CloseKind, reason: string): void {
    const coin = coinOf(wallet);
    const close: RunningClose = {
      coin,
      finished: this.#close(wallet, coin, kind, reason).then(() => {
        this.#running.delete(close);
      }),
    };
    this.#running.add(close);
  }

  async #close(
    wallet: LifecycleWallet,
    coin: CoinType | null,
    kind: CloseKind,
    reason: string,
  ): Promise<void> {
    const timer = new PhaseTimer();
    try {
      const closed = kind === 'switch' ? wallet.closeForSwitch() : wallet.close();
      const inTime = await withTimeLimit(
        closed.then(() => true),
        closeTimeout,
        () => false,
      );
      if (inTime) {
        AppLogger.i(`perf.close ${coin?.name ?? 'unknown'} ${kind} took=${timer.totalMs}ms`);
      } else {
        AppLogger.w(
          `Closing the dropped wallet (${reason}) timed out; the engine is reset on the next open.`,
        );
      }
    } catch (error) {
      AppLogger.w(`Closing the dropped wallet (${reason}) failed: ${error}`);
    }
  }
}

async function finishOf(closes: readonly RunningClose[]): Promise<void> {
  await Promise.all(closes.map(({ finished }) => finished));
}

function coinOf(wallet: LifecycleWallet): CoinType | null {
  try {
    return wallet.coin;
  } catch {
    return null; // Its close is logged as that of an unknown coin.
  }
}
