import type { MoneroSending } from '#/platform/engines/monero_calls';
import { AppException, NetworkException } from '../../error/exceptions';
import {
  BroadcastUncertainException,
  PendingTransactionException,
  TransactionException,
} from '../../error/transaction_errors';
import type { MoneroApi } from './monero_api';

/** Returns when the network has all of the payment. */
export async function sendPayment(
  api: MoneroApi,
  wallet: number,
  bytes: string,
  isAgain: boolean,
): Promise<void> {
  const { outcome, reason } = await sendingOf(api.call('send', wallet, bytes, isAgain));
  const message = `Monero transfer broadcast failed: ${reason}`;
  switch (outcome) {
    case 'accepted':
      return;
    case 'unsent':
      throw new NetworkException(message);
    case 'refused':
      // An earlier payment, also one from another device, has the same coins and is in no block that the wallet knows.
      throw reason.includes('double spend')
        ? new PendingTransactionException(message)
        : new TransactionException(message);
    case 'unknown':
      throw new BroadcastUncertainException(message);
  }
}

async function sendingOf(answer: Promise<MoneroSending>): Promise<MoneroSending> {
  try {
    return await answer;
  } catch (error) {
    if (error instanceof AppException) {
      throw error; // The engine had ended before.
    }
    // It ended on the way: nobody knows how far it came.
    return { outcome: 'unknown', reason: `${error}` };
  }
}
