/*
 * Runs one order for a web app and turns its failures into refusals that the page can read.
 * Without a payment it asks the person, then runs the order. With one, the order becomes the
 * transaction that `payment.build` gets, and consent comes between building and sending.
 * `onUnsent` is called only where the order surely had no effect, since after an unclear end a
 * second approval could pay twice.
 */
import { failureOf } from '#/core/error/failure_of';
import {
  BroadcastUncertainException,
  BroadcastUncertainFailure,
  InsufficientFundsFailure,
  RepeatedPaymentException,
  TransactionFailure,
} from '#/core/error/transaction_errors';
import { orderedTransaction } from '#/core/payments/ordered_transaction';
import type { Payment } from '#/core/payments/payment';
import { AppLogger } from '#/core/utils/logger';
import { textOrEmpty } from '#/core/wallet/engine/engine_value';
import type { EngineObject } from '#/core/wallet/wallet_capabilities';
import { DappMessages } from '#/l10n/dapp_messages';
import { CompanionRefusal } from './companion_refusal';
import type { CompanionOrder } from './spending/companion_order';

interface RunOptions {
  readonly order: CompanionOrder;
  /** For the log. */
  readonly method: string;
  /** Left out: no money moves. */
  readonly payment?: Payment;
  /** Resolves after the person's yes, and throws without one. */
  readonly confirm: () => Promise<void>;
  /** Nothing came of it, for sure: who approves the same again gets it once. */
  readonly onUnsent: () => void;
  readonly tell: (title: string, message: string) => void;
}

/** Does what was ordered after the person's yes, once. What it throws is for the page. */
export async function runCompanionOrder(options: RunOptions): Promise<EngineObject> {
  const { confirm, onUnsent, order, payment } = options;
  if (payment) {
    return pay(payment, options);
  }
  // Stands outside the `try`: a no from the person reaches the caller as it is, and does not count
  // as a failed run.
  await confirm();
  try {
    return await order.run();
  } catch (error) {
    onUnsent();
    throw refusalOf(error, options);
  }
}

async function pay(payment: Payment, options: RunOptions): Promise<EngineObject> {
  const { confirm, onUnsent, order, tell } = options;
  // The payment gets only the transaction id from the callback, but the page is owed the engine's
  // whole reply, so it is kept here until the outcome is 'sent'.
  let result: EngineObject = {};
  try {
    await payment.build(async () =>
      orderedTransaction(async () => {
        result = await order.run();
        const txId = textOrEmpty(order.txId?.(result));
        // The order has already run by now, so money may have left. An uncertain error keeps this
        // from passing for a plain failure that can be tried again.
        if (txId === '') {
          throw new BroadcastUncertainException('The engine named no transaction');
        }
        return txId;
      }),
    );
    await confirm();
    const outcome = await payment.send();
    switch (outcome.kind) {
      case 'sent':
        return result;
      case 'refused': {
        const { error } = outcome;
        onUnsent();
        tell(DappMessages.notSent, sentenceFor(error));
        throw refusalOf(error, options);
      }
      // No `onUnsent` here or in 'cutShort', as nobody knows whether the payment went out.
      case 'unclear': {
        AppLogger.w(`Companion ${options.method}: no clear answer: ${outcome.error}`);
        tell(DappMessages.noClearAnswer, mayHaveLeft);
        throw new CompanionRefusal(mayHaveLeft);
      }
      case 'cutShort':
        throw new CompanionRefusal(mayHaveLeft);
    }
  } finally {
    // Runs on every way out, also when building fails or the person says no.
    payment.leave();
  }
}

/** Whoever reads that a payment failed pays again. */
const mayHaveLeft = new BroadcastUncertainFailure('').localizedMessage();

function sentenceFor(error: unknown): string {
  // The engine knows this by its own words only.
  const isShort = /not.enough.(?:money|unlocked)|insufficient/i.test(`${error}`);
  // The dots in the pattern match any character, so 'not enough money' and 'NOT_ENOUGH_MONEY' both
  // count as too little money.
  const failure = isShort
    ? new InsufficientFundsFailure('')
    : failureOf(error, TransactionFailure, 'A payment for a web app');
  return failure.localizedMessage();
}

function refusalOf(error: unknown, { method, order }: RunOptions): CompanionRefusal {
  AppLogger.w(`Companion ${method} failed: ${error}`);
  // A repeated payment is told in the app's own sentence, in place of the failure text that the
  // order brings.
  if (error instanceof RepeatedPaymentException) {
    return new CompanionRefusal(sentenceFor(error));
  }
  return new CompanionRefusal(typeof order.failure === 'string' ? order.failure : order.failure(error));
}
