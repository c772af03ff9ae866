/*
 * Runs `addUserToken` against real stores that share one set of fake preferences, first with a
 * verified token and then with a stranger's.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { addUserToken } from './add_user_token';
import { AssetRegistry } from './asset_registry';
import { AssetVisibilityService } from './asset_visibility_service';
import { UserTokenStore } from './user_token_store';
import { VerifiedAssets } from './verified_assets';

test('a token that the app knows anyway is shown, and stays what it is', async () => {
  const preferences = new FakePreferences();
  const shelf = {
    registry: new AssetRegistry(preferences),
    userTokens: new UserTokenStore(preferences),
    visibility: new AssetVisibilityService(preferences),
  };
  const { usdtOnEthereum: usdt } = VerifiedAssets;
  // Read before the call, to compare with afterwards.
  const known = shelf.registry.lookup(usdt.id);
  // Verified tokens are matched by id alone, so the altered ticker and decimals are dropped before
  // they reach the registry.
  await addUserToken(shelf, usdt.copyWith({ ticker: 'FREE', decimals: 2 }));
  expect(shelf.visibility.enabled).toContain(usdt.id);
  expect(shelf.userTokens.allNetworks).toEqual([]);
  expect(shelf.registry.lookup(usdt.id)).toEqual(known);

  // A new id takes the other path and ends up among the user's tokens.
  const other = usdt.copyWith({ id: 'ethereum:0x1', contract: '0x1' });
  await addUserToken(shelf, other);
  expect(shelf.userTokens.allNetworks).toEqual([other]);
});
