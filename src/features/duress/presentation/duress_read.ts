import { logDuressFailure } from '../domain/log_duress_failure';

/** What the screens can do without. `failure` is for the log: "backup state unreadable". */
export async function duressRead<T>(failure: string, fallback: T, read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    logDuressFailure(failure, error);
    return fallback;
  }
}
