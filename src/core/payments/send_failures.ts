import { SendMessages } from '#/l10n/send_messages';
import { NetworkFailure, WordedFailure } from '../error/failures';
import { TransactionFailure } from '../error/transaction_errors';

/** The network's price for a transfer could not be had. */
export class NoFeeRateFailure extends NetworkFailure {
  constructor() {
    super('no fee rate');
  }

  override localizedMessage(): string {
    return SendMessages.noFeeRate;
  }
}

/** What was confirmed can't be sent as it stood there. What stands there now has yet to be confirmed. */
export class TransferChangedFailure extends WordedFailure {}

/** An earlier payment, perhaps this very one, took the same coins. Who just tries again pays twice in the end. */
export class FundsInUseFailure extends TransactionFailure {
  override localizedMessage(): string {
    return SendMessages.fundsInUse;
  }
}
