import type { PaymentRequest } from '#/core/payment_links/payment_request';
import { Value } from '#/toolkit/value';

/** Reads what there is to spend: once at the beginning, and whenever that may have changed. */
export class PrivatePayStarted extends Value {}

/** The payee, as typed. */
export class PrivatePayRecipientChanged extends Value<{ input: string }> {}

/** From a code, the clipboard or another screen. `raw` is the text that it was read from. */
export class PrivatePayRequestReceived extends Value<{ request: PaymentRequest; raw: string }> {}

/** By the payout's key. */
export class PrivatePayPayoutSelected extends Value<{ key: string }> {}

export class PrivatePayAmountChanged extends Value<{ input: string }> {}

export class PrivatePayQuoteRetried extends Value {}

/** Time to ask for a price. `refresh`: for a review that stands open. */
export class PrivatePayQuoteDue extends Value<{ seq: number; refresh: boolean }> {}

export class PrivatePayReviewRequested extends Value {}

/** Back from the review to the form. */
export class PrivatePayEditRequested extends Value {}

/** "Confirm & pay": `cost` is what stood there. */
export class PrivatePayConfirmed extends Value<{ note: string; cost: bigint }> {}

/** "Pay another" */
export class PrivatePayReset extends Value {}

export type PrivatePayEvent =
  | PrivatePayStarted
  | PrivatePayRecipientChanged
  | PrivatePayRequestReceived
  | PrivatePayPayoutSelected
  | PrivatePayAmountChanged
  | PrivatePayQuoteRetried
  | PrivatePayQuoteDue
  | PrivatePayReviewRequested
  | PrivatePayEditRequested
  | PrivatePayConfirmed
  | PrivatePayReset;
