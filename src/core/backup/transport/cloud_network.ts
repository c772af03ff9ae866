import { sl } from '#/toolkit/locator';
import { type NetworkInfo, networkInfoToken } from '../../network/network_info';
import { deviceCloudProvider } from './cloud_provider';

/** Says whether it can be the connection when the cloud doesn't answer. A folder needs none. */
export function cloudNetwork(): Pick<NetworkInfo, 'isConnected'> {
  return deviceCloudProvider === 'folder' ? { isConnected: async () => true } : sl.get(networkInfoToken);
}
