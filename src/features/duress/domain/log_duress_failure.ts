import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';

/** `failure` is "backup state unreadable". Names the error's type only: its text may hold a secret. */
export function logDuressFailure(failure: string, error: unknown): void {
  AppLogger.w(`Duress: ${failure} (${errorType(error)}).`);
}
