import type { PaymentRequestProblem } from './payment_request';

/** Ends the reading of a link that can't be paid. */
export class PaymentLinkError extends Error {
  constructor(readonly problem: PaymentRequestProblem) {
    super(problem);
  }
}
