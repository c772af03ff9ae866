import { sl } from '#/toolkit/locator';
import type { Asset } from '../../assets/asset';
import { AssetRegistry, assetRegistryToken } from '../../assets/asset_registry';
import { tokenCatalogFor } from '../../assets/token_catalog_for';
import { UserTokenStore, userTokenStoreToken } from '../../assets/user_token_store';
import type { CoinType } from '../../coins/coin_type';
import { settings } from '../../preferences/settings';
import { preferencesToken } from '../../profile/profile_preferences';
import { noteLostStore } from '../../storage/note_lost_store';

/** A wallet needs these from its first pass on, which can come before the first page. */
export function initTokenServices(): void {
  const preferences = sl.get(preferencesToken);
  sl.registerLazySingleton(assetRegistryToken, () => new AssetRegistry(preferences));
  sl.registerLazySingleton(
    userTokenStoreToken,
    () => new UserTokenStore(preferences, () => noteLostStore(preferences, 'preferences')),
  );
}

/** What a wallet is told of its chain's tokens, and what its user wants to see of them. */
export function tokenServices(coin: CoinType) {
  return {
    tokenCatalog: () => tokenCatalogFor(coin, sl.get(userTokenStoreToken)),
    hidesDust: () => settings.hidesDust.of(coin).read(sl.get(preferencesToken)),
    hidesUnknownTokens: () => settings.hidesUnknownTokens.of(coin).read(sl.get(preferencesToken)),
    onTokenFound: (token: Asset) => sl.get(assetRegistryToken).learn([token]),
  };
}
