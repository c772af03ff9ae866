/*
 * Checks `GetBalances` on a fake wallet and a real asset registry: what it answers, and whether
 * the registry knows the token afterwards. The second matters as much as the first, since the
 * registry outlasts the call.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { Asset } from '../assets/asset';
import { AssetRegistry } from '../assets/asset_registry';
import { CoinType } from '../coins/coin_type';
import { WalletException } from '../error/exceptions';
import { WalletFailure } from '../error/failures';
import { fail, ok } from '../error/result';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from './get_balances';

const token = new Asset({ id: 'ethereum:0xb0b', ticker: 'BOB', name: 'Bob', decimals: 6, chain: 'ethereum' });

let wallet: FakeLifecycleWallet;
let registry: AssetRegistry;
let getBalances: GetBalances;
beforeEach(() => {
  wallet = FakeLifecycleWallet.opened(CoinType.ethereum);
  wallet.setBalance(5n, token);
  registry = new AssetRegistry(new FakePreferences());
  getBalances = new GetBalances(wallet, registry);
});

test('an asset that the wallet holds can be named from then on', async () => {
  // The registry starts empty, so the lookup below can succeed only because the call has
  // registered the token that the wallet holds.
  expect(await getBalances.call()).toEqual(ok(wallet.balances));
  expect(registry.lookup(token.id)).toEqual(token);
});

test('an error is a failure that says which', async () => {
  // The exception must not reach the caller: it comes back as a failed result whose message
  // contains the exception's own text.
  wallet.failNext('getBalances', new WalletException('no answer'));
  const message = 'Failed to load balances: WalletException: no answer';
  expect(await getBalances.call()).toEqual(fail(new WalletFailure(message)));
});

test('another profile learns nothing of a wallet that was closed meanwhile', async () => {
  // The order is the point here. The reading is held before the call begins, the wallet closes
  // while it is pending, and only then is it let go, so the balances arrive for a wallet that is
  // already closed.
  const reading = wallet.holdNext('getBalances');
  const answer = getBalances.call();
  await wallet.close();
  reading.resolve();
  expect(await answer).toMatchObject({ ok: false });
  // A failed answer alone wouldn't do: the token must not have been registered on the way either.
  expect(registry.lookup(token.id)).toBeNull();
});
