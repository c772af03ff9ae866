import { registerErrorClasses } from '#/platform/wire/error_classes';
import { Failure } from './failures';
import { TransactionException } from './transaction_errors';

/** Zano outputs from before the network's fourth hard fork, which can't be spent yet. */
export class PreHf4OutputsException extends TransactionException {
  override toFailure(): Failure {
    return new PreHf4OutputsFailure(this.message);
  }
}

export class PreHf4OutputsFailure extends Failure {
  override localizedMessage(): string {
    return "Some of your ZANO is from before March 2024. Sending it needs a network update that's rolling out soon. Please try again later.";
  }
}

registerErrorClasses([PreHf4OutputsException]);
