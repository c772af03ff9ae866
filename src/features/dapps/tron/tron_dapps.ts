/*
 * Puts together what TRON web apps need and hands it over as a `DappChain`. `loadDapps` registers
 * the services, then resolves the bridge, the permissions and the TronWeb bundle from the locator.
 * The bundle's script is loaded separately through `prepareTabs`, and tabs are bound with whatever
 * `script` holds at that moment.
 */
import { Env } from '#/config/env';
import { CoinType } from '#/core/coins/coin_type';
import { TronPermissionStore, tronPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { deviceToken } from '#/platform/device';
import { sl, token } from '#/toolkit/locator';
import { addSuggestedToken } from '../add_suggested_token';
import type { DappChain } from '../frame/dapp_chain';
import { providerDapps } from '../frame/provider_dapps';
import { providerServices } from '../frame/provider_services';
import { tronPrompterFor } from '../presentation/sheets/tron/tron_prompter_for';
import { tokensToName } from '../tokens/tokens_to_name';
import { TronProviderBridge, tronProviderBridgeToken } from './tron_provider_bridge';
import { TronTabBinding } from './tron_tab_binding';
import { TronWebBundle } from './tron_web_bundle';

const tronWebToken = token<TronWebBundle>('TronWebBundle');

export async function loadDapps(): Promise<DappChain> {
  // Has to come before the first `sl.get`, which looks up what `initTronDapps` registers.
  sl.registerOnce(initTronDapps);
  const tronWeb = sl.get(tronWebToken);
  const servers = { node: Env.tronPageNodeUrl, eventServer: Env.tronPageEventServerUrl };
  const chain = await providerDapps({
    bridge: sl.get(tronProviderBridgeToken),
    permissions: sl.get(tronPermissionStoreToken),
    // Reads the script anew for each tab. While it is null there is no binding.
    bind: (parts) =>
      tronWeb.script === null
        ? null
        : new TronTabBinding({ ...parts, tronWebScript: tronWeb.script, servers }),
    prompterFor: tronPrompterFor,
  });
  return { ...chain, prepareTabs: () => tronWeb.load() };
}

function initTronDapps(): void {
  sl.registerLazySingleton(tronWebToken, () => new TronWebBundle());
  // The same token serves `loadDapps` and the bridge, so both work with one permission store.
  sl.registerLazySingleton(tronPermissionStoreToken, () => new TronPermissionStore(sl.get(preferencesToken)));
  sl.registerLazySingleton(
    tronProviderBridgeToken,
    () =>
      new TronProviderBridge({
        ...providerServices(),
        permissions: sl.get(tronPermissionStoreToken),
        clock: sl.get(deviceToken).clock,
        // A function, so the list is made when the bridge asks for it and not when it is built.
        tokens: () => tokensToName(CoinType.tron),
        addToken: addSuggestedToken,
      }),
  );
}
