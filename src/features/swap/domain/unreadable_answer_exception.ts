import { ServerException } from '#/core/error/exceptions';
import { Failure } from '#/core/error/failures';

/** A service has said something that makes no sense. Its message is for the log. */
export class UnreadableAnswerException extends ServerException {
  override toFailure(): Failure {
    return new UnreadableAnswerFailure(this.message);
  }
}

export class UnreadableAnswerFailure extends Failure {
  override localizedMessage(): string {
    return "The swap service gave an answer that this app can't read. Please try again later.";
  }
}
