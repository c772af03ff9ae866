import type { CoinType } from '../coins/coin_type';
import type { Asset } from './asset';
import { builtInTokensOf } from './built_in_tokens_of';
import type { UserTokenStore } from './user_token_store';

/** The tokens that the chain's wallet looks after: the built-in ones and the user's. */
export function tokenCatalogFor(coin: CoinType, userTokens: UserTokenStore): readonly Asset[] {
  return [
    ...builtInTokensOf(coin.name).filter(({ network }) => network === 'mainnet'),
    ...userTokens.tokensFor(coin),
  ];
}
