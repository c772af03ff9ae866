/*
 * Asks the duress service, if one is registered, how many decoys the next deletion takes along.
 */
import { sl } from '#/toolkit/locator';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { decoyProfilesToken } from './decoy_profiles';

/** For the question before a wallet is deleted. Never throws. */
export async function decoysLostWithLastWallet(): Promise<number> {
  if (!sl.isRegistered(decoyProfilesToken)) {
    return 0;
  }
  try {
    // Without this `await` a rejected promise would leave the function uncaught, past the `catch`.
    return await sl.get(decoyProfilesToken).decoysLostWithLastWallet();
  } catch (error) {
    AppLogger.w(`Duress: decoy count unreadable (${errorType(error)}).`);
    return 0;
  }
}
