import { Env } from '#/config/env';
import { tokenCatalogFor } from '#/core/assets/token_catalog_for';
import { userTokenStoreToken } from '#/core/assets/user_token_store';
import { CoinType } from '#/core/coins/coin_type';
import { TronPermissionStore, tronPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { deviceToken } from '#/platform/device';
import { sl, token } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { addSuggestedToken } from '../add_suggested_token';
import type { DappChain } from '../frame/dapp_chain';
import { loadWalletIdentity } from '../frame/wallet_identity';
import { tronPrompterFor } from '../presentation/sheets/tron/tron_prompter_for';
import { TronProviderBridge, tronProviderBridgeToken } from './tron_provider_bridge';
import { TronTabBinding } from './tron_tab_binding';
import { TronWebBundle } from './tron_web_bundle';

const tronWebToken = token<TronWebBundle>('TronWebBundle');

export async function loadDapps(): Promise<DappChain> {
  const { clock, packageInfo } = sl.get(deviceToken);
  const identity = await loadWalletIdentity(packageInfo);
  sl.registerOnce(initTronDapps);
  const permissions = sl.get(tronPermissionStoreToken);
  const bridge = sl.get(tronProviderBridgeToken);
  const tronWeb = sl.get(tronWebToken);
  const servers = { node: Env.tronPageNodeUrl, eventServer: Env.tronPageEventServerUrl };
  return {
    sites: {
      grants: () => permissions.all,
      disconnect: (origin, address) => bridge.revoke(origin, address),
    },
    prepareTabs: () => tronWeb.load(),
    bindTab: (tab) =>
      tronWeb.script === null
        ? null
        : new TronTabBinding({ bridge, clock, identity, tab, tronWebScript: tronWeb.script, servers }),
    installPrompter: (router, tabs) => bridge.prompts.install(tronPrompterFor(router, tabs)),
  };
}

function initTronDapps(): void {
  sl.registerLazySingleton(tronWebToken, () => new TronWebBundle());
  sl.registerLazySingleton(tronPermissionStoreToken, () => new TronPermissionStore(sl.get(preferencesToken)));
  sl.registerLazySingleton(
    tronProviderBridgeToken,
    () =>
      new TronProviderBridge({
        session: sl.get(walletSessionManagerToken),
        permissions: sl.get(tronPermissionStoreToken),
        clock: sl.get(deviceToken).clock,
        tokens: () => tokenCatalogFor(CoinType.tron, sl.get(userTokenStoreToken)),
        addToken: addSuggestedToken,
        tellElsewhere: (message) => void sl.get(snackBarsToken).show(message),
      }),
  );
}
