import { logDuressFailure } from '../domain/log_duress_failure';

/** For what must not stop the steps after it. Answers whether it succeeded. */
export async function tryDuressStep(failure: string, step: () => Promise<unknown>): Promise<boolean> {
  try {
    await step();
    return true;
  } catch (error) {
    logDuressFailure(failure, error);
    return false;
  }
}
