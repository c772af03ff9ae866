import { WalletFailure } from '#/core/error/failures';
import { SendMessages } from '#/l10n/send_messages';

/** The network's price for a transfer could not be had. */
export class NoFeeRateFailure extends WalletFailure {
  constructor() {
    super(SendMessages.noFeeRate);
  }

  override localizedMessage(): string {
    return this.message;
  }
}

/** What was confirmed can't be sent as it stood there. What stands there now has yet to be confirmed. */
export class TransferChangedFailure extends WalletFailure {
  override localizedMessage(): string {
    return this.message;
  }
}
