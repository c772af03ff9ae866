/*
 * Puts the Ethereum bridge, its permission store, tab bindings and prompts together into one chain
 * for the dapp frame. Loading registers the services first and takes them from the locator
 * afterwards, so the bridge and the chain share one permission store.
 */
import { CoinType } from '#/core/coins/coin_type';
import { EthPermissionStore, ethPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { addSuggestedToken } from '../add_suggested_token';
import type { DappChain } from '../frame/dapp_chain';
import { providerDapps } from '../frame/provider_dapps';
import { providerServices } from '../frame/provider_services';
import { ethPrompterFor } from '../presentation/sheets/ethereum/eth_prompter_for';
import { tokensToName } from '../tokens/tokens_to_name';
import { EthProviderBridge, ethProviderBridgeToken } from './eth_provider_bridge';
import { EthTabBinding } from './eth_tab_binding';

export function loadDapps(): Promise<DappChain> {
  // Comes before the lookups below, which need the factories registered here.
  sl.registerOnce(initEthereumDapps);
  return providerDapps({
    bridge: sl.get(ethProviderBridgeToken),
    permissions: sl.get(ethPermissionStoreToken),
    bind: (parts) => new EthTabBinding(parts),
    prompterFor: ethPrompterFor,
  });
}

function initEthereumDapps(): void {
  sl.registerLazySingleton(ethPermissionStoreToken, () => new EthPermissionStore(sl.get(preferencesToken)));
  // Lazy, so the store and the device's clock are looked up when the bridge is first asked for,
  // not at registration.
  sl.registerLazySingleton(
    ethProviderBridgeToken,
    () =>
      new EthProviderBridge({
        ...providerServices(),
        permissions: sl.get(ethPermissionStoreToken),
        clock: sl.get(deviceToken).clock,
        // A function, so the bridge can ask for the tokens when it needs them.
        tokens: () => tokensToName(CoinType.ethereum),
        addToken: addSuggestedToken,
      }),
  );
}
