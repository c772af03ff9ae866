/*
 * Drives the add-token cubit against a fake wallet and real asset stores that share one fake
 * preferences object. Each test puts text in the field and looks it up, then checks the cubit's
 * state, the stores or the calls the wallet received. Between them they cover a token that is
 * added, one that can't be stored, one already listed, answers that are refused and input that
 * comes during a lookup.
 */
import { expect, test } from 'vitest';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { type ContractTokenSpec, contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { UserTokenStore } from '#/core/assets/user_token_store';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import type { TokenContractInfo } from '#/core/wallet/token_contract_info';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { AddTokenCubit } from './add_token_cubit';

const { ethereum, tron, solana } = CoinType;
/**
 * All in lower case, so the first test can tell the id, which keeps this spelling, from
 * `contract`, which comes back in mixed case.
 */
const address = '0x514910771af9ca656af840dff83e8264ecf986ca';
const link: TokenContractInfo = { isToken: true, name: 'ChainLink Token', symbol: 'LINK', decimals: 18 };

function open(coin: CoinType) {
  // A second store built on the same preferences can read what the first one wrote, which is how
  // the first test checks that the token was stored.
  const preferences = new FakePreferences();
  const wallet = FakeLifecycleWallet.opened(coin);
  const userTokens = new UserTokenStore(preferences);
  const visibility = new AssetVisibilityService(preferences);
  const registry = new AssetRegistry(preferences);
  const cubit = new AddTokenCubit(contractTokenSpecFor(coin) as ContractTokenSpec, {
    engine: { tokenDirectory: wallet },
    userTokens,
    visibility,
    registry,
  });
  return { preferences, wallet, userTokens, visibility, registry, cubit };
}

test('a token that was found is added under its own address and shown', async () => {
  const { preferences, wallet, userTokens, visibility, registry, cubit } = open(ethereum);
  wallet.tokens.set(address, link);
  // The wallet knows the address only without spaces. `type` keeps them in the state, and the
  // lookup trims them.
  cubit.type(` ${address} `);
  await cubit.lookUp();
  expect(await cubit.add()).toBe(true);

  const id = `ethereum:${address}`;
  expect(userTokens.tokensFor(ethereum)).toEqual([cubit.state.token]);
  expect(registry.lookup(id)).toEqual(cubit.state.token);
  expect(cubit.state.token).toMatchObject({
    id,
    ticker: 'LINK',
    decimals: 18,
    contract: '0x514910771AF9Ca656af840dff83E8264EcF986CA',
  });
  expect(visibility.enabled).toContain(id);
  expect(new UserTokenStore(preferences).contains(id)).toBe(true);

  // Upper-casing also turns the prefix into `0X`, so that is put back. The digits now differ in
  // case from those that were added, yet they lead to the same id and count as listed.
  cubit.type(address.toUpperCase().replace('0X', '0x'));
  await cubit.lookUp();
  expect(cubit.state).toMatchObject({ token: null, error: 'This token is already in your list.' });
});

test('a token that can’t be stored is not silently left out', async () => {
  const { preferences, wallet, cubit } = open(ethereum);
  wallet.tokens.set(address, link);
  cubit.type(address);
  await cubit.lookUp();
  // Set only after the lookup, so that storing is what fails. The token stays in the state beside
  // the error, and adding can be tried again.
  preferences.fail = () => new Error('the disk is full');
  expect(await cubit.add()).toBe(false);
  expect(cubit.state).toMatchObject({
    error: 'Something went wrong. Please try again.',
    token: { ticker: 'LINK' },
  });
});

test('a token that is built in is known in any letter case, and nobody is asked', async () => {
  const { wallet, cubit } = open(ethereum);
  cubit.type(VerifiedAssets.usdtOnEthereum.contract ?? '');
  await cubit.lookUp();
  expect(cubit.state.error).toBe('This token is already in your list.');
  // The list is checked before the directory is asked, so the wallet gets no call.
  expect(wallet.calls).toEqual([]);
});

// A partial answer is laid over `link`, so each of those rows spoils one field and leaves the rest
// valid. The symbol of a space and a line break is not null, but nothing is left of it once it is
// sanitized. The last column is only a part of the sentence that is expected.
test.each<[CoinType, Partial<TokenContractInfo> | Error, string]>([
  [ethereum, { isToken: false }, 'No contract lives at this address on this network.'],
  [solana, { isToken: false }, "This address isn't a token on this network."],
  [ethereum, { decimals: null }, "This contract doesn't answer like a standard ERC-20 token"],
  [tron, { symbol: ' \n' }, "This contract doesn't answer like a standard TRC-20 token"],
  [solana, { symbol: null }, 'This token has no name or symbol on the network'],
  [ethereum, new NetworkException('malformed'), "Couldn't reach the network to check this contract."],
  [solana, new NetworkException('no answer'), "Couldn't reach the network to check this token."],
])('on %s, what answers %o is not added', async (coin, answer, sentence) => {
  const { wallet, cubit } = open(coin);
  if (answer instanceof Error) {
    wallet.failNext('describeTokenContract', answer);
  } else {
    wallet.tokens.set('address', { ...link, ...answer });
  }
  cubit.type('address');
  await cubit.lookUp();
  expect(cubit.state).toMatchObject({ isChecking: false, token: null });
  expect(cubit.state.error).toContain(sentence);
  // With no token in the state, `add` gives false before it touches a store.
  expect(await cubit.add()).toBe(false);

  // A paste of another address keeps the error, while typing clears it.
  cubit.paste('pasted');
  expect(cubit.state.error).toContain(sentence);
  cubit.type('typed');
  expect(cubit.state.error).toBeNull();
});

test('what is added is what the field says', async () => {
  const { wallet, cubit } = open(solana);
  wallet.tokens.set('first', { ...link, name: null });
  cubit.paste('first');
  // The answer is held back, so the second paste comes while the lookup still runs. It is ignored,
  // and the token that is found belongs to the address in the field.
  const looking = wallet.holdNext('describeTokenContract');
  const lookUp = cubit.lookUp();
  cubit.paste('second');
  looking.resolve();
  await lookUp;
  // The contract gave no name, so the ticker stands in for it.
  expect(cubit.state).toMatchObject({ address: 'first', token: { contract: 'first', name: 'LINK' } });

  // With the lookup over, the same paste counts. It drops the token found for the first address,
  // so that one can't be added under the second.
  cubit.paste('second');
  expect(cubit.state.token).toBeNull();
  expect(await cubit.add()).toBe(false);
});
