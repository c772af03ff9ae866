/*
 * Wires web app support for Solana into the service locator and builds the DappChain from it. The
 * setup registers two lazy singletons, the permission store and the bridge, which loadDapps then
 * looks up and passes on with a factory for tab bindings. Bridge and chain take the store by the
 * same token, so both work on the same permissions.
 */
import { CoinType } from '#/core/coins/coin_type';
import { SolanaPermissionStore, solanaPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { sl } from '#/toolkit/locator';
import type { DappChain } from '../frame/dapp_chain';
import { providerDapps } from '../frame/provider_dapps';
import { providerServices } from '../frame/provider_services';
import { solanaPrompterFor } from '../presentation/sheets/solana/solana_prompter_for';
import { tokensToName } from '../tokens/tokens_to_name';
import { SignedForPages } from './signed_for_pages';
import { SolanaProviderBridge, solanaProviderBridgeToken } from './solana_provider_bridge';
import { SolanaTabBinding } from './solana_tab_binding';

export function loadDapps(): Promise<DappChain> {
  // Has to come before the lookups below, which need both tokens registered.
  sl.registerOnce(initSolanaDapps);
  return providerDapps({
    bridge: sl.get(solanaProviderBridgeToken),
    permissions: sl.get(solanaPermissionStoreToken),
    bind: (parts) => new SolanaTabBinding(parts),
    prompterFor: solanaPrompterFor,
  });
}

function initSolanaDapps(): void {
  sl.registerLazySingleton(
    solanaPermissionStoreToken,
    () => new SolanaPermissionStore(sl.get(preferencesToken)),
  );
  sl.registerLazySingleton(
    solanaProviderBridgeToken,
    () =>
      new SolanaProviderBridge({
        ...providerServices(),
        permissions: sl.get(solanaPermissionStoreToken),
        signed: new SignedForPages(sl.get(preferencesToken)),
        // A function, so the bridge can ask for the tokens when it needs them.
        tokens: () => tokensToName(CoinType.solana),
      }),
  );
}
