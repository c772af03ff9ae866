import { sl } from '#/toolkit/locator';
import { CoinType } from '../coins/coin_type';
import { Asset } from './asset';
import { assetRegistryToken } from './asset_registry';
import { nativeAsset } from './native_asset';
import { VerifiedAssets } from './verified_assets';

const builtInAssets = new Map(
  [VerifiedAssets.tdUsd, ...CoinType.values.map(nativeAsset)].map((asset) => [asset.id, asset]),
);

/**
 * The asset of a transfer or balance. What the app knows from the start comes first, whatever wallets say. One that
 * nobody has named yet shows the beginning of its id.
 */
export function assetForId(id: string): Asset {
  const builtIn = id === '' ? VerifiedAssets.zano : builtInAssets.get(id);
  return builtIn ?? registeredAsset(id) ?? unnamedAsset(id);
}

function registeredAsset(id: string): Asset | null {
  return sl.isRegistered(assetRegistryToken) ? sl.get(assetRegistryToken).lookup(id) : null;
}

function unnamedAsset(id: string): Asset {
  const ticker = id.length < 14 ? id : `${id.slice(0, 6)}…`;
  return new Asset({ id, ticker, name: '', decimals: 12 });
}
