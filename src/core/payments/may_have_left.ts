import type { Failure } from '../error/failures';
import {
  ArrivedPaymentFailure,
  BroadcastUncertainFailure,
  RepeatedPaymentFailure,
} from '../error/transaction_errors';
import { FundsInUseFailure } from './send_failures';

const doubts = [BroadcastUncertainFailure, RepeatedPaymentFailure, ArrivedPaymentFailure, FundsInUseFailure];

/** The same payment is on its way already, or may be: nothing offers it for another tap. */
export function mayHaveLeft(failure: Failure): boolean {
  return doubts.some((kind) => failure instanceof kind);
}
