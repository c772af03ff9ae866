import { sl } from '#/toolkit/locator';
import { activeProfileToken } from '../../profile/active_profile';
import { hasCloudToken } from './has_cloud_token';

/**
 * Only the real wallets are backed up in the cloud. A decoy looks like a device without one: a cloud that never answers
 * would tell that there are others.
 */
export const showsCloud = (): boolean => sl.get(hasCloudToken) && !sl.get(activeProfileToken).isDecoy;
