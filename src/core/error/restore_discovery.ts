import { WalletMessages } from '#/l10n/wallet_messages';
import { registerErrorClasses } from '#/platform/wire/error_classes';
import { WalletException } from './exceptions';
import { Failure } from './failures';

/** The server did not answer while a restore looked for the wallet's addresses. */
export class RestoreDiscoveryException extends WalletException {
  override toFailure(): Failure {
    return new RestoreDiscoveryFailure(this.message);
  }
}

export class RestoreDiscoveryFailure extends Failure {
  override localizedMessage(): string {
    return WalletMessages.serverDidNotAnswer;
  }
}

registerErrorClasses([RestoreDiscoveryException]);
