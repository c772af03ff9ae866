import type { DeviceClock } from '#/platform/clock/device_clock';
import { delay } from '#/toolkit/timers';
import { WalletClosedException } from '../../error/exceptions';
import { TransactionException } from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';

const pauseMs = 3_000;

interface ReceiptWait<Receipt> {
  readonly clock: DeviceClock;
  readonly isClosed: () => boolean;
  readonly limitMs: number;
  /** Null: no block has the transaction. */
  readonly ask: () => Promise<Receipt | null>;
  /** What people are told after the limit. */
  readonly tooLate: string;
}

/** Waits until the transaction is in a block. A node that gives no answer is asked again. */
export async function waitForReceipt<Receipt>(wait: ReceiptWait<Receipt>): Promise<Receipt> {
  const { ask, clock, isClosed, limitMs, tooLate } = wait;
  const deadline = clock.elapsed() + limitMs;
  while (!isClosed()) {
    const receipt = await ask().catch((error) => AppLogger.d(`No receipt yet: ${error}`));
    if (receipt) {
      return receipt;
    }
    if (clock.elapsed() >= deadline) {
      throw new TransactionException(tooLate);
    }
    await delay(pauseMs);
  }
  throw new WalletClosedException('The wallet closed while waiting for a receipt');
}
