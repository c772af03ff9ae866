import type { Asset } from '#/core/assets/asset';
import { tokenCatalogFor } from '#/core/assets/token_catalog_for';
import { userTokenStoreToken } from '#/core/assets/user_token_store';
import type { CoinType } from '#/core/coins/coin_type';
import { sl } from '#/toolkit/locator';
import { knownNamesakeOf } from './known_namesake_of';

/**
 * Those of the wallet's tokens that sheets call by their names. Of one that its user has added, because somebody has asked them
 * to, and that passes for another one, they read the address there.
 */
export function tokensToName(coin: CoinType): readonly Asset[] {
  const store = sl.get(userTokenStoreToken);
  const added = store.tokensFor(coin);
  return tokenCatalogFor(coin, store).filter(
    (token) => !added.includes(token) || knownNamesakeOf(token, added) === null,
  );
}
