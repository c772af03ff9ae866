/*
 * Follows user tokens from the store into the preferences and back, where a new store over the
 * same preferences plays the restart. Besides plain adding and removing, the tests plant stored
 * lists that are damaged or refused, and look at what the store shows, what it writes back and
 * whether it reports a loss. The last test leaves the store aside and checks that the address
 * rules of each chain agree with its built-in tokens.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { AppLogger } from '../utils/logger';
import { Asset } from './asset';
import { AssetRegistry } from './asset_registry';
import { contractTokenSpecFor } from './contract_token_spec';
import { tokenCatalogFor } from './token_catalog_for';
import { UserTokenStore } from './user_token_store';
import { VerifiedAssets } from './verified_assets';

const shib = new Asset({
  id: 'ethereum:0x95ad61b0a150d79219dcf64e1e6cc01f0b64c4ce',
  ticker: 'SHIB',
  name: 'Shiba Inu',
  decimals: 18,
  chain: 'ethereum',
  network: 'mainnet',
  contract: '0x95aD61b0a150d79219dCF64E1E6Cc01f0B64C4cE',
});
/**
 * Its id still matches its contract, so it is accepted; only its network keeps it out of
 * tokensFor.
 */
const testToken = shib.copyWith({ id: 'ethereum:0x1', network: 'sepolia', contract: '0x1' });

// One test gives the logger a listener of its own, which must not outlive it.
afterEach(() => AppLogger.init());

test('tokens survive a restart, each under its chain', async () => {
  const preferences = new FakePreferences();
  const store = new UserTokenStore(preferences);
  await store.add(testToken);
  await store.add(shib);
  // The records name no chain: recordOf sets it to undefined, which JSON leaves out, and reading
  // takes it from the key.
  expect(preferences.getString('user_tokens_ethereum')).toBe(
    '[{"id":"ethereum:0x1","ticker":"SHIB","name":"Shiba Inu","decimals":18,"network":"sepolia",' +
      '"contract":"0x1"},' +
      '{"id":"ethereum:0x95ad61b0a150d79219dcf64e1e6cc01f0b64c4ce","ticker":"SHIB","name":"Shiba Inu",' +
      '"decimals":18,"network":"mainnet","contract":"0x95aD61b0a150d79219dCF64E1E6Cc01f0B64C4cE"}]',
  );

  const restarted = new UserTokenStore(preferences);
  expect(restarted.allNetworks).toEqual([testToken, shib]);
  expect(restarted.tokensFor(CoinType.ethereum)).toEqual([shib]);
  const { usdtOnEthereum, usdcOnEthereum, daiOnEthereum } = VerifiedAssets;
  expect(tokenCatalogFor(CoinType.ethereum, restarted)).toEqual([
    usdtOnEthereum,
    usdcOnEthereum,
    daiOnEthereum,
    shib,
  ]);
  expect(tokenCatalogFor(CoinType.bitcoin, restarted)).toEqual([]);

  const write = vi.spyOn(preferences, 'setString');
  // No map holds this id, so no chain counts as changed and nothing is stored.
  await restarted.remove('unknown');
  expect(write).not.toHaveBeenCalled();
  await restarted.remove(shib.id);
  expect(new UserTokenStore(preferences).contains(shib.id)).toBe(false);
  expect(new UserTokenStore(preferences).contains(testToken.id)).toBe(true);
});

test('chains without such tokens take none', async () => {
  const store = new UserTokenStore(new FakePreferences());
  // The refusal is thrown before any map is touched, so one bad token keeps out all that were
  // added with it.
  await expect(store.add(VerifiedAssets.ethx)).rejects.toThrow('token: chain not supported by this build');
});

// Neither text leaves an id to keep: the first has no entries that can be read, the second an
// entry without one. Both make the list incomplete, which is what calls onLost.
test.each([
  ['Ω', 'FormatException: not JSON'],
  ['[{"ticker":"T"}]', 'FormatException: "id" is not a text'],
])('a damaged list (%s) harms no other chain, and is not taken for deleted tokens', async (value, error) => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  const preferences = new FakePreferences([['user_tokens_solana', { kind: 'string', value }]]);
  await preferences.setString('user_tokens_ethereum', JSON.stringify([shib]));
  const onLost = vi.fn(async () => {});
  expect(new UserTokenStore(preferences, onLost).allNetworks).toEqual([shib]);
  expect(lines).toEqual([`UserTokenStore: unreadable stored solana tokens: ${error}`]);
  // The first store has already rewritten the solana list as an empty one, so this one finds
  // nothing damaged and onLost isn't called again.
  expect(new UserTokenStore(preferences, onLost).allNetworks).toEqual([shib]);
  expect(onLost).toHaveBeenCalledOnce();
});

test('a token that can’t be read stays as it is until another takes its place', async () => {
  // The decimals are a text, so no Asset can be made of it, but its id can be read. That keeps the
  // list complete, and the entry is stored again as it was.
  const damaged = { id: 'ethereum:0x2', ticker: 'T', decimals: '18' };
  const preferences = new FakePreferences();
  const stored = () => JSON.parse(preferences.getString('user_tokens_ethereum') ?? '');
  await preferences.setString('user_tokens_ethereum', JSON.stringify([damaged, shib, testToken]));
  const store = new UserTokenStore(preferences);
  expect(store.allNetworks).toEqual([shib, testToken]);
  await store.remove(testToken.id);
  // Readable tokens are written first and the kept entries after them, so the damaged one moves to
  // the end.
  expect(stored()).toMatchObject([{ id: shib.id }, damaged]);
  // The same id drops the kept entry; otherwise the list would hold both.
  await store.add(shib.copyWith({ id: damaged.id, contract: '0x2' }));
  expect(stored()).toMatchObject([{ id: shib.id }, { id: damaged.id, ticker: 'SHIB' }]);
});

test('what a hostile backup has brought already changes no token that the app knows, and locks nobody out', async () => {
  const { usdtOnEthereum: usdt } = VerifiedAssets;
  // The first has the id of a built-in token and would give its amounts 9 decimals; the second has
  // decimals far out of range.
  const stored = [usdt.copyWith({ decimals: 9 }), shib.copyWith({ decimals: 1_000_000_000 })];
  const preferences = new FakePreferences();
  await preferences.setString('user_tokens_ethereum', JSON.stringify(stored));
  await preferences.setString('asset_metadata', JSON.stringify(stored));
  expect(new UserTokenStore(preferences).allNetworks).toEqual([]);
  const registry = new AssetRegistry(preferences);
  expect([registry.lookup(usdt.id), registry.lookup(shib.id)]).toEqual([usdt, null]);
});

test('a typed address gives the id and contract of the built-in token', () => {
  for (const coin of [CoinType.ethereum, CoinType.tron, CoinType.solana]) {
    const spec = contractTokenSpecFor(coin);
    // With an empty list the loop below would check nothing and still pass.
    expect(spec?.builtInTokens.length).toBeGreaterThan(0);
    for (const { id, contract } of spec?.builtInTokens ?? []) {
      // Case carries no meaning in an Ethereum address, so normalize has to restore the checksum
      // from lower case. On the other two chains another case is another address.
      const typed = coin === CoinType.ethereum ? contract?.toLowerCase() : contract;
      expect(spec?.assetIdFor(` ${typed}\n`)).toBe(id);
      expect(spec?.normalize(` ${typed}\n`)).toBe(contract);
    }
  }
});
