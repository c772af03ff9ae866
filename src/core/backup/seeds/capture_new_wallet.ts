/*
 * Hands a wallet that is ready to the capture service if the secure storage has a current keyset,
 * and otherwise returns without loading that code.
 */
import { sl } from '#/toolkit/locator';
import { secureStorageToken } from '../../storage/secure_storage';
import type { ReadyWallet } from '../../wallet/seed_capture_hook';
import { currentKeysetKey } from './current_keyset_key';
import { seedCaptureServiceToken } from './seed_capture_service_token';

/** Nobody who has no backup waits for its code to load. */
export default async function captureNewWallet(ready: ReadyWallet): Promise<void> {
  if (await sl.get(secureStorageToken).contains(currentKeysetKey)) {
    const { initSeedCapture } = await import('./init_seed_capture');
    // Has to precede the `get` of the service; each further wallet passes here again.
    sl.registerOnce(initSeedCapture);
    await sl.get(seedCaptureServiceToken).onWalletReady(ready);
  }
}
