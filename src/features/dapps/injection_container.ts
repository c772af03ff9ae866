/*
 * Registers the permission store and the bridge of the Zano companion with the locator. Both are
 * lazy: their factories run when somebody first asks for them, and the bridge then pulls in the
 * store, the node selection and the aliases.
 */
import { Env } from '#/config/env';
import { aliasServiceToken } from '#/core/aliases/alias_service';
import { CompanionPermissionStore, companionPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { providerServices } from './frame/provider_services';
import { CompanionBridge, companionBridgeToken } from './zano/companion_bridge';
import { CompanionDaemonGateway } from './zano/companion_daemon_gateway';

export function initDappDependencies(): void {
  // Unlike the rest, this is resolved right away, so the device must be registered before this
  // function is called.
  const { clock, http } = sl.get(deviceToken);
  sl.registerLazySingleton(
    companionPermissionStoreToken,
    () => new CompanionPermissionStore(sl.get(preferencesToken)),
  );
  // The gateway and the bridge share one clock.
  sl.registerLazySingleton(
    companionBridgeToken,
    () =>
      new CompanionBridge({
        ...providerServices(),
        permissions: sl.get(companionPermissionStoreToken),
        gateway: new CompanionDaemonGateway({
          nodes: sl.get(nodeSelectionServiceToken),
          http,
          clock,
          webApiUrl: Env.zanoApiUrl,
        }),
        aliases: sl.get(aliasServiceToken),
        clock,
      }),
  );
}
