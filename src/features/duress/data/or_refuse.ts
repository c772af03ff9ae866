import { DuressException } from '../domain/duress_exception';
import { logDuressFailure } from '../domain/log_duress_failure';

/** Tells the caller of a failed change no more than that it failed. `failure` is for the log. */
export async function orRefuse<T>(failure: string, change: () => Promise<T>): Promise<T> {
  try {
    return await change();
  } catch (error) {
    logDuressFailure(failure, error);
    throw new DuressException({ cause: error });
  }
}
