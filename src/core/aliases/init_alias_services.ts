/*
 * Registers the banner store, the Zano swap operations and the alias service with the locator,
 * each behind a factory. The alias service's factory pulls the session manager, registries, node
 * selection and swap operations from the same locator, so those tokens must be registered by the
 * time it runs.
 */
import type { Device } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { JsonRpcClient } from '../network/json_rpc/json_rpc_client';
import { nodeSelectionServiceToken } from '../nodes/node_selection_service';
import type { AppPreferences } from '../preferences/stored_keys';
import { activeWalletStoreToken } from '../registry/active_wallet_store';
import { walletRegistryToken } from '../registry/wallet_registry';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { zanoSwapOpsToken } from '../wallet/wallet_capabilities';
import { AliasBannerStore, aliasBannerStoreToken } from './alias_banner_store';
import { AliasDaemon } from './alias_daemon';
import { AliasRegistrations } from './alias_registrations';
import { aliasServiceToken } from './alias_service';
import { OwnedAliases } from './owned_aliases';
import { SessionZanoSwapOps } from './session_zano_swap_ops';
import { ZanoAliasService } from './zano_alias_service';

export function initAliasServices({ http, clock }: Device, preferences: AppPreferences): void {
  sl.registerLazySingleton(aliasBannerStoreToken, () => new AliasBannerStore(preferences));
  // Gets the session manager and not a wallet, so one instance serves whichever wallet is open at
  // the time of a call.
  sl.registerLazySingleton(zanoSwapOpsToken, () => new SessionZanoSwapOps(sl.get(walletSessionManagerToken)));
  sl.registerLazySingleton(aliasServiceToken, () => {
    // The service and its registrations share this object, so what a registration writes shows in
    // the service's next read.
    const owned = new OwnedAliases(preferences);
    const registry = sl.get(walletRegistryToken);
    return new ZanoAliasService({
      daemon: new AliasDaemon(
        sl.get(nodeSelectionServiceToken),
        (baseUrl) => new JsonRpcClient(http, baseUrl),
      ),
      registrations: new AliasRegistrations({ swapOps: sl.get(zanoSwapOpsToken), owned, registry, clock }),
      session: sl.get(walletSessionManagerToken),
      activeWallet: sl.get(activeWalletStoreToken),
      registry,
      owned,
    });
  });
}
