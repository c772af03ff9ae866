import { WordedFailure } from '#/core/error/failures';

/** The provider waits for no deposit, or not any more. Only a new swap helps. */
export class SwapOrderClosedFailure extends WordedFailure {
  constructor() {
    super(
      "The provider doesn't wait for this deposit, so nothing was sent. Cancel this swap and start again.",
    );
  }
}
