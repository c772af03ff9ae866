import { sl } from '#/toolkit/locator';
import { AuthException } from '../error/exceptions';
import { AuthFailure } from '../error/failures';
import { fail, ok, type Result } from '../error/result';
import { profileVaultToken } from '../profile/profile_vault';
import { secureStorageToken } from '../storage/secure_storage';

/** For asking once more who is there: only the PIN of the loaded profile counts. Errors other than refusals are thrown. */
export async function verifyLoadedPin(pin: string): Promise<Result<void>> {
  try {
    const isRight = await sl.get(profileVaultToken).verifyLoaded(pin);
    const { retryAfter } = sl.get(secureStorageToken).pinAttempts;
    return isRight ? ok() : fail(new AuthFailure('Incorrect PIN.', retryAfter));
  } catch (error) {
    if (error instanceof AuthException) {
      return fail(error.toFailure());
    }
    throw error;
  }
}
