/*
 * Runs the manage-assets bloc on a fake wallet with the real balance lookup and visibility
 * service. The tests send events and read the state, waiting where the result comes later. They
 * cover order and search, switches that take effect by way of the service, and loads that overlap
 * or fail.
 */
import { expect, test, vi } from 'vitest';
import { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { ManageAssetsBloc } from './manage_assets_bloc';
import {
  ManageAssetsLoadRequested,
  ManageAssetsSearchChanged,
  ManageAssetsToggled,
} from './manage_assets_event';

/**
 * The ticker is the id too, so tokens within one test need different tickers.
 */
const token = (ticker: string, name = ticker) => new Asset({ id: ticker, ticker, name, decimals: 6 });

function open(coin: CoinType, assets: readonly Asset[]) {
  const preferences = new FakePreferences();
  const wallet = FakeLifecycleWallet.opened(coin);
  // The list is built from the wallet's balances, so a token has to have one to appear. The coin
  // itself is not set here and is listed all the same.
  for (const asset of assets) {
    wallet.setBalance(5n, asset);
  }
  const visibility = new AssetVisibilityService(preferences);
  const bloc = new ManageAssetsBloc(new GetBalances(wallet, new AssetRegistry(preferences)), visibility);
  const tickers = () => bloc.state.filteredAssets.map(({ asset }) => asset.ticker);
  return { wallet, visibility, bloc, tickers };
}

test('the dollar token and the coin come first, and a search goes through names and tickers', async () => {
  const { bloc, tickers } = open(CoinType.zano, [
    token('xyz', 'Plus one'),
    VerifiedAssets.tdUsd,
    token('XMR'),
    token('ABC', 'Of the USA'),
    token('coin', 'Monero'),
  ]);
  bloc.add(new ManageAssetsLoadRequested());
  // The load emits this before it first waits, so it can be read right after `add`.
  expect(bloc.state.status).toBe('loading');
  // Of the five tokens, the one with the ticker XMR and the one named Monero are filtered out. The
  // coin joins the other three, which makes four.
  await vi.waitFor(() => expect(tickers()).toEqual(['tdUSD', 'ZANO', 'ABC', 'xyz']));

  const search = (query: string) => {
    bloc.add(new ManageAssetsSearchChanged({ query }));
    return tickers();
  };
  // Spaces around the query and letter case don't count. `us` is in the ticker tdUSD and in the
  // names "Of the USA" and "Plus one", but nowhere in ZANO.
  expect(search(' Us ')).toEqual(['tdUSD', 'ABC', 'xyz']);
  expect(search('nothing')).toEqual([]);
  expect(search('  ')).toHaveLength(4);
});

test('a switch shows what is stored, and the coin itself stays on', async () => {
  const { usdtOnTron, tron } = VerifiedAssets;
  const { bloc, visibility } = open(CoinType.tron, [usdtOnTron]);
  const toggle = (assetId: string, enabled: boolean) =>
    bloc.add(new ManageAssetsToggled({ assetId, enabled }));
  toggle(usdtOnTron.id, false);
  toggle(tron.id, false);
  // Nothing is loaded in this test, so the change can only have come from the service.
  await vi.waitFor(() => expect(bloc.state.isEnabled(usdtOnTron.id)).toBe(false));
  // The request to switch the coin off leaves no trace in what is stored.
  expect([...visibility.disabled]).toEqual([usdtOnTron.id]);
  expect(bloc.state.isEnabled(tron.id)).toBe(true);
});

test('the answer to an older question does not hide a token that was added meanwhile', async () => {
  const { wallet, bloc, tickers } = open(CoinType.ethereum, []);
  const late = Promise.withResolvers<ReadonlyMap<string, AssetBalance>>();
  // Only the first call gets the late promise; the second load reaches the fake wallet itself.
  vi.spyOn(wallet, 'getBalances').mockReturnValueOnce(late.promise);
  bloc.add(new ManageAssetsLoadRequested());
  // Copied before the new token gets its balance, so the late answer lacks it.
  const old = new Map(wallet.balances);

  wallet.setBalance(0n, token('new'));
  bloc.add(new ManageAssetsLoadRequested());
  await vi.waitFor(() => expect(tickers()).toEqual(['ETH', 'new']));
  late.resolve(old);
  // Lets the late answer pass through the bloc first. Without this wait the check would succeed
  // even if that answer were taken.
  await new Promise(setImmediate);
  expect(tickers()).toEqual(['ETH', 'new']);

  wallet.failNext('getBalances', new NetworkException('no route'));
  bloc.add(new ManageAssetsLoadRequested());
  await vi.waitFor(() => expect(bloc.state.status).toBe('error'));
});
