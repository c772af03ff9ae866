import type { Asset } from '#/core/assets/asset';
import { tokenCatalogFor } from '#/core/assets/token_catalog_for';
import { userTokenStoreToken } from '#/core/assets/user_token_store';
import type { CoinType } from '#/core/coins/coin_type';
import { sl } from '#/toolkit/locator';
import { knownNamesakeOf } from './known_namesake_of';

/**
 * Those of the wallet's tokens that sheets call by their names. Who has added one that calls itself USDC, as its makers ask
 * people to, reads its address there.
 */
export function tokensToName(coin: CoinType): readonly Asset[] {
  return tokenCatalogFor(coin, sl.get(userTokenStoreToken)).filter(
    (token) => knownNamesakeOf(token) === null,
  );
}
