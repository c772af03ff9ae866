import { sl } from '#/toolkit/locator';
import { secureStorageToken } from '../../storage/secure_storage';
import type { ReadyWallet } from '../../wallet/seed_capture_hook';
import { currentKeysetKey } from './current_keyset_key';

/** Nobody who has no backup waits for its code to load. */
export default async function captureNewWallet(ready: ReadyWallet): Promise<void> {
  if (await sl.get(secureStorageToken).contains(currentKeysetKey)) {
    const [{ initSeedCapture }, { seedCaptureServiceToken }] = await Promise.all([
      import('./init_seed_capture'),
      import('./seed_capture_service'),
    ]);
    sl.registerOnce(initSeedCapture);
    await sl.get(seedCaptureServiceToken).onWalletReady(ready);
  }
}
