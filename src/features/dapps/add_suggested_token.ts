/*
 * Hands a token to the shared routine for user tokens, with the app's registered services.
 */
import { addUserToken } from '#/core/assets/add_user_token';
import type { Asset } from '#/core/assets/asset';
import { assetRegistryToken } from '#/core/assets/asset_registry';
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { userTokenStoreToken } from '#/core/assets/user_token_store';
import { sl } from '#/toolkit/locator';

/** The person has agreed to what a site suggests. */
export function addSuggestedToken(token: Asset): Promise<void> {
  // The services are looked up at each call, so they must be registered by then. A failure reaches
  // the caller through the returned promise.
  return addUserToken(
    {
      registry: sl.get(assetRegistryToken),
      userTokens: sl.get(userTokenStoreToken),
      visibility: sl.get(assetVisibilityServiceToken),
    },
    token,
  );
}
