import { type Failure, WordedFailure } from '../../error/failures';
import { TransferRejectedException } from '../../error/transaction_errors';

/** The wallet scans, which can take hours, and knows its coins only after that. */
export class CatchingUpException extends TransferRejectedException {
  override toFailure(): Failure {
    return new WordedFailure(
      'Your wallet is catching up with the network, so nothing was sent. Try again as soon as it has.',
    );
  }
}
