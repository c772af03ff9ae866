import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';

/** For work that must not stop what comes after it. `failure` is for the log: "website data could not be cleared". */
export async function tryProfileStep(failure: string, step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    AppLogger.w(`Profile: ${failure} (${errorType(error)}).`);
  }
}
