import { KitMessages } from '#/l10n/kit_messages';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { UnexpectedFailure } from './failures';
import { fail, type Result } from './result';

/** Also when the use case breaks down, the person gets an answer. */
export async function orUnexpected<T>(call: () => Promise<Result<T>>): Promise<Result<T>> {
  try {
    return await call();
  } catch (error) {
    AppLogger.e(`ViewSeed: unexpected ${errorType(error)}.`);
    return fail(new UnexpectedFailure(KitMessages.unexpectedError));
  }
}
