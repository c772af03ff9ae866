import { Env } from '#/config/env';
import { aliasServiceToken } from '#/core/aliases/alias_service';
import { CompanionPermissionStore, companionPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { soundServiceToken } from '#/core/feedback/sound_service';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { paymentToken } from '#/core/payments/payment';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { CompanionBridge, companionBridgeToken } from './zano/companion_bridge';
import { CompanionDaemonGateway } from './zano/companion_daemon_gateway';

export function initDappDependencies(): void {
  const { clock, http } = sl.get(deviceToken);
  sl.registerLazySingleton(
    companionPermissionStoreToken,
    () => new CompanionPermissionStore(sl.get(preferencesToken)),
  );
  sl.registerLazySingleton(
    companionBridgeToken,
    () =>
      new CompanionBridge({
        session: sl.get(walletSessionManagerToken),
        permissions: sl.get(companionPermissionStoreToken),
        gateway: new CompanionDaemonGateway({
          nodes: sl.get(nodeSelectionServiceToken),
          http,
          clock,
          webApiUrl: Env.zanoApiUrl,
        }),
        aliases: sl.get(aliasServiceToken),
        clock,
        newPayment: (session) => sl.get(paymentToken, session),
        tellElsewhere: (message) => void sl.get(snackBarsToken).show(message),
        onTransferSent: () => void sl.get(soundServiceToken).playSent(),
      }),
  );
}
