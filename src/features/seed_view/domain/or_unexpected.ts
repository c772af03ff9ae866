import { UnexpectedFailure } from '#/core/error/failures';
import { fail, type Result } from '#/core/error/result';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { KitMessages } from '#/l10n/kit_messages';

/** Also when the use case breaks down, the person gets an answer. */
export async function orUnexpected<T>(call: () => Promise<Result<T>>): Promise<Result<T>> {
  try {
    return await call();
  } catch (error) {
    AppLogger.e(`ViewSeed: unexpected ${errorType(error)}.`);
    return fail(new UnexpectedFailure(KitMessages.unexpectedError));
  }
}
