import { PendingTransactionException } from '#/core/error/transaction_errors';
import { delay } from '#/toolkit/timers';
import type { EthCall } from './eth_dapp_wallet';

const longestLagMs = 3_000;
const pauseMs = 500;

/**
 * Pages ask for a trade as soon as their own node has the allowance in a block. The wallet's node may hear of that block a
 * moment later, and would refuse the trade until then.
 */
export async function afterLastOne<T>(
  { hasLeft, isConnected }: Pick<EthCall, 'hasLeft' | 'isConnected'>,
  stage: () => Promise<T>,
): Promise<T> {
  const end = performance.now() + longestLagMs;
  for (;;) {
    try {
      return await stage();
    } catch (error) {
      // The errors that derive from it tell people once what became of a payment.
      const isWaiting = error instanceof Error && error.constructor === PendingTransactionException;
      if (!isWaiting || performance.now() > end || hasLeft() || !isConnected()) {
        throw error;
      }
    }
    await delay(pauseMs);
  }
}
