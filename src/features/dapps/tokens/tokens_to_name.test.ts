/*
 * Checks which tokens a user added keep their names, using a store that the tested function finds
 * through the locator.
 */
import { afterEach, expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { builtInTokensOf } from '#/core/assets/built_in_tokens_of';
import { UserTokenStore, userTokenStoreToken } from '#/core/assets/user_token_store';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import { tokensToName } from './tokens_to_name';

afterEach(() => sl.reset());

test('sheets name the tokens that people have added, but for those that pass for others', async () => {
  const store = new UserTokenStore(new FakePreferences());
  // Has to come before the first call of `tokensToName`, which takes its store from here.
  sl.registerSingleton(userTokenStoreToken, store);
  const added = ['JUP', 'USDC', 'BONK', 'BONK'].map((ticker) => {
    const mint = unusedSolanaAddress();
    const names = { ticker, name: ticker };
    return VerifiedAssets.usdcOnSolana.copyWith({ id: `solana:${mint}`, contract: mint, ...names });
  });
  await store.add(...added);
  // USDC shares its ticker with a verified token under another id, and each BONK finds the other
  // among the added ones, so of four only JUP stays.
  expect(tokensToName(CoinType.solana)).toEqual([...builtInTokensOf('solana'), ...added.slice(0, 1)]);
  for (const coin of [CoinType.ethereum, CoinType.tron]) {
    expect(tokensToName(coin)).toEqual(builtInTokensOf(coin.name));
  }
});
