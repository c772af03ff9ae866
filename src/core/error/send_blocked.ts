import { StorageMessages } from '#/l10n/storage_messages';
import { registerErrorClasses } from '#/platform/wire/error_classes';
import { Failure } from './failures';
import { TransferRejectedException } from './transaction_errors';

/** Why something can't be sent to an address, or not at all. */
export type SendBlockReason = keyof typeof sentences;

const sentences = {
  tokenAccount: 'That address is a token account, not a wallet. Ask the recipient for their wallet address.',
  otherTokenAccount:
    'That address is an account for a different token. Ask the recipient for their wallet address.',
  mintAddress: 'That address is a token, not a wallet. Ask the recipient for their wallet address.',
  nonTransferable: "This token can't be sent. Its issuer made it non-transferable.",
  transferHook: "Rivevir Ovuvor can't send this token yet. Its issuer runs extra checks on every transfer.",
  confidentialOnly:
    "Rivevir Ovuvor can't send this token to that account yet. It only accepts private transfers.",
  accountOwnerChanged:
    "That wallet's account for this token now belongs to a different wallet, so the tokens wouldn't reach them. Check the address with the recipient.",
  transparentOnly: "That address takes transparent funds only, and you don't have enough of them.",
  unrecorded:
    "Your disk seems to be full: the payment couldn't be saved, so it wasn't sent. Free some space, then try again.",
  outOfReach: StorageMessages.outOfReach,
  frozen: "This token is frozen in your wallet by its issuer, so it can't be sent.",
} as const;

/** A transfer that the wallet itself refuses. */
export class SendBlockedException extends TransferRejectedException {
  constructor(
    message: string,
    readonly reason: SendBlockReason,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new SendBlockedFailure(this.message, this.reason);
  }
}

export class SendBlockedFailure extends Failure {
  constructor(
    message: string,
    readonly reason: SendBlockReason,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return sentences[this.reason];
  }
}

registerErrorClasses([SendBlockedException]);
