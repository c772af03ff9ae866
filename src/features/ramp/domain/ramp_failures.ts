import { Failure, WordedFailure } from '#/core/error/failures';
import { RampMessages } from '#/l10n/ramp_messages';
import type { RampOrderState } from './ramp_order_state';

/** The proxy doesn't take a request as it is. */
export class RampRequestFailure extends Failure {
  constructor(
    message: string,
    /** The proxy's own word for the reason. */
    readonly code: string,
  ) {
    super(message);
  }
}

/** There is no buying and selling at the proxy. */
export class RampUnavailableFailure extends Failure {}

export type RampDepositMismatch = 'address' | 'tag' | 'currency' | 'amount';

/** What MoonPay is said to want isn't the sale that the user has entered. */
export class RampDepositMismatchFailure extends Failure {
  constructor(
    message: string,
    readonly mismatch: RampDepositMismatch,
  ) {
    super(message);
  }
}

/** The sale wants no coins any more. */
export class RampOrderClosedFailure extends Failure {
  constructor(
    message: string,
    readonly state: RampOrderState,
  ) {
    super(message);
  }
}

export class RampDepositTimeoutFailure extends Failure {
  constructor() {
    super('MoonPay has not confirmed the deposit details yet');
  }
}

/** Nothing was opened: after the end of the app nobody would know of the order. */
export class RampOrderNotStoredFailure extends WordedFailure {
  constructor() {
    super(RampMessages.orderNotStored);
  }
}

/** MoonPay has fixed the amount by now: nobody can send less, as the wallet's own words advise. */
export class RampDepositNotCoveredFailure extends WordedFailure {
  constructor() {
    super(RampMessages.depositNotCovered);
  }
}
