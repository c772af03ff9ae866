/*
 * Builds a loaded ReceiveState for any coin from the app's own tables of chains and assets, so the
 * sample offers what the chain's capabilities allow. Assets are gathered first, since both the
 * list and the prices are made from them.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets, verifiedAssets } from '#/core/assets/verified_assets';
import type { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import type { ReceiveAddressKind } from '#/core/wallet/receive_address_kind';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { ReceiveState } from '../presentation/receive_state';

/**
 * Shared by all assets: 2 of any of them come to 6342.74 dollars.
 */
const price = 3171.37;

/** The receive screen of a new wallet, with all that its chain brings along. */
export function sampleReceiveState(coin: CoinType): ReceiveState {
  const { multiAsset, shieldedPools } = chainCapabilities[coin.name];
  const native = nativeAsset(coin);
  // The native asset is left out here because it is put in front below; otherwise it could be
  // listed twice.
  const tokens = verifiedAssets.filter((asset) => asset.chainCoin === coin && asset.id !== native.id);
  const assets = multiAsset ? [native, ...tokens] : [native];
  const address = sampleAddresses[coin.name];
  return new ReceiveState({
    asset: VerifiedAssets.tdUsd.chainCoin === coin ? VerifiedAssets.tdUsd : native,
    coin,
    assets,
    status: 'loaded',
    address,
    failure: null,
    syncStatus: SyncedSyncStatus.instance,
    usdPrices: new Map(assets.map(({ id }) => [id, price])),
    addressKinds: shieldedPools ? kindsBeside(address) : new Map(),
    addressKind: 'unified',
    accountActivated: coin.name === 'tron' || coin.name === 'solana' ? false : null,
    holdsPracticeCoins: false,
  });
}

/**
 * The coin's own sample address counts as the unified one, which matches the addressKind that the
 * state begins with.
 */
function kindsBeside(unified: string): ReadonlyMap<ReceiveAddressKind, string> {
  return new Map([
    ['unified', unified],
    ['transparent', 't1XVXWCvpMgBvUaed4XDqWtgQgJSu1Ghz7F'],
    ['sapling', 'zs188wzupg00tqs3y5reyjc758c6vhl8qm2kg4k43mcp533ytrdkwpy8xjdk3zqtek0ng0cv7f0nta'],
  ]);
}
