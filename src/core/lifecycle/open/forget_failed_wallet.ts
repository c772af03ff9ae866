import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { FirstPin } from '../add/first_pin';
import { isWalletOfOtherProfile } from '../is_wallet_of_other_profile';
import { eraseWallet } from '../remove/erase_wallet';
import type { WalletServices } from '../wallet_services';

/**
 * Leaves nothing of a wallet that is said to have failed, nor the PIN that came with it. Its engine must have let go of
 * the files. They go first: that may free the room that the other changes need. Never fails.
 */
export async function forgetFailedWallet(
  services: Pick<WalletServices, 'files' | 'profileId' | 'registry' | 'storage'>,
  walletId: string,
  firstPin: FirstPin,
): Promise<void> {
  const { registry } = services;
  await attempt('files', async () => {
    if (!(await isWalletOfOtherProfile(services, walletId))) {
      await eraseWallet(services, walletId);
    }
  });
  if (registry.byId(walletId)) {
    await attempt('record', () => registry.remove(walletId));
  }
  await attempt('PIN', () => firstPin.takeBack());
}

async function attempt(what: string, step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    AppLogger.w(`Onboarding: the ${what} of a failed wallet could not be removed (${errorType(error)}).`);
  }
}
