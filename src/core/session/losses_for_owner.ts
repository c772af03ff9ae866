import { sl } from '#/toolkit/locator';
import { activeProfileToken } from '../profile/active_profile';
import { type StorageLoss, storageLossesToken } from '../storage/storage_losses';
import { tellOwner } from './tell_owner';
import { walletSessionManagerToken } from './wallet_session_manager';

/** For losses of the profile that is loaded now. A backup finds them while the app is locked, and a decoy may have lost nothing. */
export function lossesForOwner(): (loss: StorageLoss) => void {
  return tellOwner({
    profile: sl.get(activeProfileToken),
    session: sl.get(walletSessionManagerToken),
    show: (loss) => sl.get(storageLossesToken).report(loss),
  });
}
