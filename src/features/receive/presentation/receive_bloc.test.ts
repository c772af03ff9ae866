/*
 * Runs the receive bloc against a fake wallet, once for every coin, with the real use cases for
 * addresses and balances in between. A test changes the wallet, the prices or the enabled assets
 * first, then sends an event and waits for the state. The expectations differ by coin where the
 * chains do: Zano starts with a dollar token, Zcash has several kinds of address, and some chains
 * have only one asset.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { chainCapabilities } from '#/config/chain_capabilities';
import { Asset } from '#/core/assets/asset';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { WalletException } from '#/core/error/exceptions';
import type { UsdPrices } from '#/core/prices/price_service';
import { ConnectingSyncStatus, SyncedSyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { GetReceiveAddress } from '#/core/wallet_data/get_receive_address';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { ReceiveBloc } from './receive_bloc';
import { ReceiveAddressKindSelected, ReceiveAddressRequested, ReceiveAssetSelected } from './receive_event';

const noSuchAddress = new WalletException('not known yet');

describe.each(CoinType.values)('$name', (coin) => {
  const native = nativeAsset(coin);
  const isDollarChain = coin === CoinType.zano;
  const [firstAsset] = isDollarChain ? [VerifiedAssets.tdUsd] : [native];
  const tokenOf = (id: string, ticker: string, name = ticker) =>
    new Asset({ id, ticker, name, decimals: 6, chain: coin.name });

  // Set anew before each test, so what one test changes can't reach the next.
  let wallet: FakeLifecycleWallet;
  let prices: UsdPrices;
  let enabled: Set<string>;
  beforeEach(() => {
    wallet = FakeLifecycleWallet.opened(coin);
    prices = new Map([[native.id, 2]]);
    enabled = new Set();
  });

  function open(): ReceiveBloc {
    return new ReceiveBloc({
      getReceiveAddress: new GetReceiveAddress(wallet),
      getBalances: new GetBalances(wallet, new AssetRegistry(new FakePreferences())),
      wallet,
      visibility: {
        // A getter, so the bloc sees the set that the variable holds at the time of reading, even
        // if a test has replaced it.
        get enabled() {
          return enabled;
        },
      },
      prices: { usdPrices: async () => prices },
    });
  }
  async function loaded(): Promise<ReceiveBloc> {
    const bloc = open();
    bloc.add(new ReceiveAddressRequested());
    // Waits for this very map and not for an equal one. A test that puts a new map into `prices`
    // can therefore tell a second load from the first.
    await vi.waitFor(() => expect(bloc.state.usdPrices).toBe(prices));
    return bloc;
  }

  test('shows the address before the slower answers have come', async () => {
    // Keeps the balances unanswered until the rejection below, so the address has to show up
    // without them.
    const balances = wallet.holdNext('getBalances');
    const bloc = open();
    expect(bloc.state).toMatchObject({ status: 'initial', asset: firstAsset, address: null });
    bloc.add(new ReceiveAddressRequested());
    // No wait here: the status has to change as soon as the event is added.
    expect(bloc.state.status).toBe('loading');
    await vi.waitFor(() => expect(bloc.state).toMatchObject({ status: 'loaded', address: wallet.address }));
    balances.reject(new WalletException('busy'));
    await vi.waitFor(() => expect(bloc.state.usdPrices).toBe(prices));
    // The balances have failed, yet the assets that need none are still offered.
    expect(bloc.state.assets).toEqual(isDollarChain ? [VerifiedAssets.tdUsd, native] : [native]);
    // The map has only the native asset, at 2. The dollar token isn't in it and counts as 1.
    expect(bloc.state.usdPrice).toBe(isDollarChain ? 1 : 2);
  });

  test('an address that could not be read is read again once the wallet is synced, and then no more', async () => {
    wallet.failNext('getAddress', noSuchAddress);
    const bloc = open();
    bloc.add(new ReceiveAddressRequested());
    await vi.waitFor(() => expect(bloc.state).toMatchObject({ status: 'error', failure: expect.anything() }));
    wallet.emit(new ConnectingSyncStatus());
    // Two in a row: the second comes while the new read may still be under way, and must not start
    // another.
    wallet.emit(SyncedSyncStatus.instance);
    wallet.emit(SyncedSyncStatus.instance);
    await vi.waitFor(() => expect(bloc.state).toMatchObject({ status: 'loaded', address: wallet.address }));
    wallet.emit(SyncedSyncStatus.instance);
    await vi.waitFor(() => expect(bloc.state.usdPrices).toBe(prices));
    // The failed read and the one that made up for it.
    expect(wallet.calls.filter(([name]) => name === 'getAddress')).toHaveLength(2);
  });

  test('offers the assets that the user shows, the best known ones first', async () => {
    const [b, a, hidden] = [tokenOf('b', 'bob'), tokenOf('a', 'ANN'), tokenOf('h', 'HID')];
    // These borrow the ticker or the name of Monero in another case. They have a balance and are
    // enabled, and still must not be offered.
    const disguised = [tokenOf('x', 'xmr'), tokenOf('y', 'M', 'MONERO')];
    for (const asset of [b, hidden, ...disguised, a, ...(isDollarChain ? [VerifiedAssets.tdUsd] : [])]) {
      wallet.setBalance(1n, asset);
    }
    // Everything but `hidden`, which has a balance all the same.
    enabled = new Set([native, VerifiedAssets.tdUsd, a, b, ...disguised].map(({ id }) => id));
    const bloc = await loaded();
    const first = isDollarChain ? [VerifiedAssets.tdUsd, native] : [native];
    const { multiAsset } = chainCapabilities[coin.name];
    // The tokens come sorted, "ANN" before "bob", though their balances were set the other way
    // round.
    expect(bloc.state.assets).toEqual(multiAsset ? [...first, a, b] : [native]);

    // The last one is a token where the chain has tokens, so the selection really moves away from
    // the first asset.
    const asset = bloc.state.assets.at(-1) ?? native;
    bloc.add(new ReceiveAssetSelected({ asset }));
    prices = new Map([[asset.id, 5]]);
    // Loading again has to keep the selected asset and take its price, 5, from the new map.
    bloc.add(new ReceiveAddressRequested());
    await vi.waitFor(() => expect(bloc.state.usdPrices).toBe(prices));
    expect(bloc.state).toMatchObject({ asset, usdPrice: 5 });
  });

  test('kinds of addresses can be chosen where there are several', async () => {
    const hasKinds = coin === CoinType.zcash;
    const alone = await loaded();
    // The wallet has named no other kinds yet, so even Zcash has nothing to choose from.
    expect(alone.state.addressKinds.size).toBe(0);

    wallet.addressesByKind = new Map([['sapling', 'zs1']]);
    const bloc = await loaded();
    // The wallet named only "sapling"; the main address joins it as "unified", in first place.
    expect([...bloc.state.addressKinds.keys()]).toEqual(hasKinds ? ['unified', 'sapling'] : []);
    // This kind isn't on offer, so the selection has to stay as it was.
    bloc.add(new ReceiveAddressKindSelected({ kind: 'transparent' }));
    expect(bloc.state).toMatchObject({ addressKind: 'unified', address: wallet.address });
    bloc.add(new ReceiveAddressKindSelected({ kind: 'sapling' }));
    expect(bloc.state.address).toBe(hasKinds ? 'zs1' : wallet.address);

    // The selected "sapling" is gone from the new answer, so the choice has to fall back to
    // "unified" and its address.
    wallet.addressesByKind = new Map([['transparent', 't1']]);
    bloc.add(new ReceiveAddressRequested());
    await vi.waitFor(() => expect(bloc.state.addressKinds.has('transparent')).toBe(hasKinds));
    expect(bloc.state).toMatchObject({ addressKind: 'unified', address: wallet.address });
  });

  test('tells when a new account has become active', async () => {
    wallet.isAccountActivated = false;
    const bloc = await loaded();
    expect(bloc.state.accountActivated).toBe(false);
    // Null means that the wallet doesn't know, and the false from before stays; only a true
    // replaces it.
    for (const [known, shown] of [
      [null, false],
      [true, true],
    ] as const) {
      wallet.isAccountActivated = known;
      // The activation is read again when the sync status changes. Each round needs a new status
      // object, since `toBe` would accept the old one at once.
      wallet.emit(new ConnectingSyncStatus());
      await vi.waitFor(() => expect(bloc.state.syncStatus).toBe(wallet.currentSyncStatus));
      expect(bloc.state.accountActivated).toBe(shown);
    }
  });

  test('a closed one hears no more of the wallet', async () => {
    const bloc = await loaded();
    const { syncStatus } = bloc.state;
    bloc.close();
    wallet.emit(new ConnectingSyncStatus());
    // Gives a listener that was still there a turn to act before the state is compared.
    await Promise.resolve();
    expect(bloc.state.syncStatus).toBe(syncStatus);
  });
});
