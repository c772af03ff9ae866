import { WordedFailure } from '#/core/error/failures';

/** The order's price ends before a deposit could arrive. Only a new swap helps. */
export class SwapQuoteExpiredFailure extends WordedFailure {
  constructor() {
    super(
      'This fixed quote has expired or is about to, so nothing was sent. Cancel this swap and start again.',
    );
  }
}
