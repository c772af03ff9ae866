import { KitMessages } from '#/l10n/kit_messages';
import { Value } from '#/toolkit/value';

export interface LocalizedMessageOptions {
  /** Dollars for one whole unit of the failure's asset. */
  readonly usdPrice?: number | null;
}

/**
 * What repositories and use cases answer in place of a value. `message` says what went wrong in detail and is for the
 * log alone, so its type lets a log line have it and nothing that takes a text. People read the sentence that each kind
 * brings along. A feature's own kind stands in the feature's folder:
 *
 *     export class QuoteExpiredFailure extends Failure {
 *       override localizedMessage(): string {
 *         return 'This price has expired. Ask for a new one.';
 *       }
 *     }
 */
export abstract class Failure extends Value<{ message: unknown }> {
  constructor(message: string) {
    super({ message });
  }

  /** For screens that tell more than the kind of failure: its own text where that is written for people. */
  get words(): string {
    return this.localizedMessage();
  }

  localizedMessage(_options?: LocalizedMessageOptions): string {
    return KitMessages.unexpectedError;
  }
}

/** Its text is written for people: a sentence of ours, or a server's own refusal that screens show as it stands. */
export class WordedFailure extends Failure {
  override get words(): string {
    return `${this.message}`;
  }

  override localizedMessage(_options?: LocalizedMessageOptions): string {
    return this.words;
  }
}

export class ServerFailure extends Failure {
  constructor(
    message: string,
    /** The HTTP status of the answer. */
    readonly statusCode: number | null = null,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return 'The server returned an error. Please try again in a moment.';
  }
}

export class NetworkFailure extends Failure {
  override localizedMessage(): string {
    return 'No connection. Check your internet and try again.';
  }
}

export class CacheFailure extends Failure {
  override localizedMessage(): string {
    return "Couldn't read locally saved data. Please try again.";
  }
}

export class AuthFailure extends WordedFailure {
  constructor(
    message: string,
    /** Milliseconds until the next try; 0 when there is no wait. */
    readonly retryAfter = 0,
    /** What is wrong with the device, when the PIN is not to blame: a sentence for the user. */
    readonly deviceTrouble: string | null = null,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return 'Authentication failed. Please try again.';
  }
}

/** A PIN that came during a wait: nobody has looked at it. */
export class PinRetryLaterFailure extends AuthFailure {
  override get words(): string {
    return this.deviceTrouble ?? 'That was too early. Enter your PIN again.';
  }
}

export class ValidationFailure extends WordedFailure {
  constructor(
    message: string,
    /** The input that is wrong, such as "amount" or "address". */
    readonly field: string | null = null,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return "Some details aren't valid. Please review and try again.";
  }
}

export class WalletFailure extends Failure {
  override localizedMessage(): string {
    return 'Something went wrong with your wallet. Please try again.';
  }
}

/** The right PIN opened a profile that has no wallet. Screens treat it as an unlock. */
export class NoWalletToOpenFailure extends Failure {
  constructor() {
    super('No wallet selected.');
  }
}

export class UnexpectedFailure extends Failure {}
