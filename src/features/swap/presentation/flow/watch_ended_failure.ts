import { NetworkFailure } from '#/core/error/failures';
import { SwapStateMessages } from '#/l10n/swap_state_messages';

/** The order isn't asked about any more, unless the user does it. */
export class WatchEndedFailure extends NetworkFailure {
  constructor() {
    super(SwapStateMessages.watchEnded);
  }

  override localizedMessage(): string {
    return SwapStateMessages.watchEnded;
  }
}
