import { AppException, WalletClosedException } from '#/core/error/exceptions';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  RepeatedPaymentException,
  TransactionException,
} from '#/core/error/transaction_errors';
import { orderedTransaction } from '#/core/payments/ordered_transaction';
import type { Payment } from '#/core/payments/payment';

/**
 * Lets the wallet sign and send one call, in the session in which the deposit was confirmed and in no other. Throws a
 * `BroadcastUncertainException` whenever the call may have left.
 */
export async function sendInSession(payment: Payment, send: () => Promise<string>): Promise<string> {
  let sending: Promise<string> | null = null;
  const transaction = await payment.build(async () =>
    orderedTransaction(() => {
      sending = send();
      return sending;
    }),
  );
  const outcome = transaction ? await payment.send() : null;
  switch (outcome?.kind) {
    case 'sent':
      return outcome.txId;
    case 'refused':
    case 'unclear':
      throw outcome.error;
    default:
      return outcomeAfterEnd(sending);
  }
}

/** The session has ended meanwhile. What has left by then is a deposit all the same. */
async function outcomeAfterEnd(sending: Promise<string> | null): Promise<string> {
  if (!sending) {
    throw new WalletClosedException('The wallet closed before the deposit, so nothing was deposited');
  }
  try {
    return await sending;
  } catch (error) {
    throw error instanceof AppException ? error : new BroadcastUncertainException(`${error}`);
  }
}

interface Approval {
  /** "The token approval" */
  readonly name: string;
  readonly send: () => Promise<string>;
  readonly receipt: (txId: string) => Promise<{ readonly isSuccess: boolean }>;
}

/** Sends an approval and waits for its block. A doubt about it is none about the deposit, which hasn't left. */
export async function approveInSession(
  payment: Payment,
  { name, receipt, send }: Approval,
): Promise<{ readonly isSuccess: boolean }> {
  const once = () => sendInSession(payment, send);
  try {
    // An earlier one that arrived unnoticed is told once, and may be used up by now.
    const txId = await once().catch((error) => {
      if (error instanceof ArrivedPaymentException) {
        return once();
      }
      throw error;
    });
    return await receipt(txId).catch((error) => {
      throw error instanceof TransactionException ? new BroadcastUncertainException(error.message) : error;
    });
  } catch (error) {
    throw error instanceof BroadcastUncertainException || error instanceof RepeatedPaymentException
      ? new TransactionException(
          `${name} has not been confirmed yet — nothing was deposited. Try again in a minute`,
        )
      : error;
  }
}
