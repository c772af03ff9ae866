import { WalletFailure } from '../error/failures';

/** No wallet can be added or opened now. The message is written for the user. */
export class WalletRefusedFailure extends WalletFailure {
  override localizedMessage(): string {
    return this.message;
  }
}
