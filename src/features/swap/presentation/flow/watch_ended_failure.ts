import { NetworkFailure } from '#/core/error/failures';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';

/** The order isn't asked about any more, unless the user does it. */
export class WatchEndedFailure extends NetworkFailure {
  constructor() {
    super(SwapFailureMessages.watchEnded);
  }

  override localizedMessage(): string {
    return SwapFailureMessages.watchEnded;
  }
}
