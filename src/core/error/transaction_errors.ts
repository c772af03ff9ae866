import { registerErrorClasses } from '#/platform/wire/error_classes';
import { AppException } from './exceptions';
import { Failure } from './failures';

/** A transaction could not be built, signed or sent. */
export class TransactionException extends AppException {}

export class TransactionFailure extends Failure {
  override localizedMessage(): string {
    return "The transaction couldn't be completed. Please try again.";
  }
}

/** The balance does not cover the amount and its fee. */
export class InsufficientFundsException extends TransactionException {
  override toFailure(): Failure {
    return new InsufficientFundsFailure(this.message);
  }
}

export class InsufficientFundsFailure extends Failure {
  override localizedMessage(): string {
    return 'Not enough funds to cover this amount plus the network fee. Try a smaller amount or a slower fee.';
  }
}

/** An earlier transaction has to confirm first. */
export class PendingTransactionException extends TransactionException {
  override toFailure(): Failure {
    return new PendingTransactionFailure(this.message);
  }
}

export class PendingTransactionFailure extends Failure {
  override localizedMessage(): string {
    return 'Your previous transaction is still confirming. Sends confirm in order on this network, so please wait for it to finish and try again.';
  }
}

/** The same payment left before without a clear answer, and can still arrive. */
export class RepeatedPaymentException extends PendingTransactionException {
  constructor(
    message: string,
    /** That one paid for another order of the same thing, and perhaps somebody else. */
    readonly isForOther = false,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new RepeatedPaymentFailure(this.message, this.isForOther);
  }
}

export class RepeatedPaymentFailure extends Failure {
  constructor(
    message: string,
    readonly isForOther = false,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return `Your last payment ${this.isForOther ? 'for this' : 'to this address'} may still arrive. Nothing was sent now: your activity shows what becomes of it.`;
  }
}

/** The same, but it has arrived. Told once: a further order is a second payment. */
export class ArrivedPaymentException extends RepeatedPaymentException {
  constructor(
    readonly txId: string,
    isForOther = false,
  ) {
    super(`${txId} has left, though nobody said so`, isForOther);
  }

  override toFailure(): Failure {
    return new ArrivedPaymentFailure(this.message, this.txId, this.isForOther);
  }
}

export class ArrivedPaymentFailure extends Failure {
  constructor(
    message: string,
    readonly txId: string,
    /** What it asked for is still unpaid. */
    readonly isForOther = false,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return this.isForOther
      ? 'You have sent a payment for this before: see your activity. Continue only if you want to pay a second time.'
      : 'Your last payment to this address did go out after all: see your activity. Review it again only if you want to pay a second time.';
  }
}

/** A payment that was sent waits, because it offers too little by now. Told once: the next one takes its place. */
export class ReplacedPaymentException extends PendingTransactionException {
  constructor(
    readonly txId: string,
    /** What it was, in words. */
    readonly payment: string,
  ) {
    super(`${txId} offers too little by now`);
  }

  override toFailure(): Failure {
    return new ReplacedPaymentFailure(this.message, this.payment);
  }
}

export class ReplacedPaymentFailure extends PendingTransactionFailure {
  constructor(
    message: string,
    readonly payment: string,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return `Network fees have gone up, so your ${this.payment} hasn't got through. Whatever you send next takes its place: send the same again if you still want it to arrive.`;
  }
}

/** What was built has not left, and no network takes it any more. Only what is built and confirmed anew can arrive. */
export class OutdatedTransactionException extends TransactionException {
  override toFailure(): Failure {
    return new OutdatedTransactionFailure(this.message);
  }
}

export class OutdatedTransactionFailure extends Failure {
  override localizedMessage(): string {
    return 'Things have changed since you reviewed this, so nothing was sent. Please review it again.';
  }
}

/** The network or a contract refused the transfer. */
export class TransferRejectedException extends TransactionException {
  override toFailure(): Failure {
    return new TransferRejectedFailure(this.message);
  }
}

export class TransferRejectedFailure extends Failure {
  override localizedMessage(): string {
    return 'The network refused this transfer. The destination may be a contract that rejects it, or the token may restrict this address — double-check the address with the recipient.';
  }
}

/** The transaction left, but nobody said whether it arrived. */
export class BroadcastUncertainException extends TransactionException {
  constructor(
    message: string,
    /** Null: the wallet doesn't know it. */
    readonly txId: string | null = null,
  ) {
    super(message);
  }

  /** Whether an error text tells of an answer that didn't come in time. */
  static looksLikeTimeout(message: string): boolean {
    return /deadline|timed out|timeout/i.test(message);
  }

  override toFailure(): Failure {
    return new BroadcastUncertainFailure(this.message);
  }
}

/** The transfer may have gone out: never offer to just try again. */
export class BroadcastUncertainFailure extends Failure {
  override localizedMessage(): string {
    return "The network took too long to respond, so it's unclear whether this transfer went through. Check your activity before sending again.";
  }
}

export class ContractRevertException extends TransactionException {
  constructor(
    message: string,
    /** The node's error data. */
    readonly revertData: string | null = null,
  ) {
    super(message);
  }
}

registerErrorClasses([
  TransactionException,
  InsufficientFundsException,
  PendingTransactionException,
  RepeatedPaymentException,
  ArrivedPaymentException,
  ReplacedPaymentException,
  OutdatedTransactionException,
  TransferRejectedException,
  BroadcastUncertainException,
  ContractRevertException,
]);
