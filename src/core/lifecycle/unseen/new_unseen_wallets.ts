/*
 * Takes the app's services out of the locator for a new `UnseenWallets`, so they must be
 * registered before the call.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { secretGeneratorToken } from '../../security/secret_generator';
import { secureStorageToken } from '../../storage/secure_storage';
import { offlineWalletFactoryToken } from '../../wallet/lifecycle_wallet';
import { engineGateToken } from '../../wallet/zano/engine_gate_token';
import { UnseenWallets } from './unseen_wallets';

/** Over the app's services. `logFailure` gets what went wrong without making a call fail. */
export function newUnseenWallets(logFailure: (failure: string, error: unknown) => void): UnseenWallets {
  return new UnseenWallets({
    offlineWalletFactory: sl.get(offlineWalletFactoryToken),
    files: sl.get(deviceToken).files,
    storage: sl.get(secureStorageToken),
    secrets: sl.get(secretGeneratorToken),
    // The gate is looked up at each wait, not once at the start. Where none is there, the wait
    // ends at once.
    engineIdle: async () => sl.peek(engineGateToken)?.whenEngineIdle(),
    logFailure,
  });
}
