/*
 * Shows the asset logos, the picker, its menu and the swap rows with sample assets and balances,
 * without a wallet or a network. Loading the module first sees to it that the locator has an image
 * cache, then builds the assets and balances that the samples share. The component only lays these
 * out; what changes is the choice inside each live picker.
 */
import { useState } from 'react';
import { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { ImageCache, imageCacheToken } from '#/core/images/image_cache';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FakeHttp } from '#/platform/http/fake_http';
import { sl } from '#/toolkit/locator';
import { Sample, Samples } from '../gallery/samples';
import { AssetDropdownPicker } from './asset_dropdown_picker';
import { AssetLogo } from './asset_logo';
import { AssetMenuItems } from './asset_menu_items';
import { SwapAssetRow } from './swap_asset_row';

// A network logo looks the cache up while it renders, so one has to be registered before that. A
// cache that is there already stays. This one answers each request with 404, which leaves the
// first letter in place of a network picture.
if (!sl.isRegistered(imageCacheToken)) {
  const http = new FakeHttp(() => ({ status: 404 })).clients;
  sl.registerSingleton(imageCacheToken, new ImageCache({ http, files: new FakeFileSystem(Date.now) }));
}

/**
 * Six decimals, so a balance of 1_234_567_890n reads as 1,234.56789. The id serves as the contract
 * too.
 */
const token = (id: string, ticker: string, name: string) =>
  new Asset({ id, ticker, name, decimals: 6, chain: 'solana', network: 'mainnet', contract: id });

const coins = CoinType.values.map(nativeAsset);
const bitcoinCash = nativeAsset(CoinType.bitcoinCash);
const staked = token('staked', 'jitoSOL', 'Jito Staked SOL');
const long = token('long', 'VERYLONGTICKERSYMBOL', 'A token whose name is longer than any phone is wide');
const accented = token('accent', 'e\u0301toile', 'Its first letter is two code points');
/**
 * Odd cases come first, since the menu sample shows only the first five. The filter keeps the
 * first place of an object that is listed twice, as Bitcoin Cash may be through `coins`. It
 * compares objects, not ids, and the ids must differ because they are the React keys below.
 */
const assets = [
  VerifiedAssets.zano,
  staked,
  bitcoinCash,
  long,
  accented,
  VerifiedAssets.tdUsd,
  ...coins.slice(1),
].filter((asset, index, all) => all.indexOf(asset) === index);
/**
 * An entry for the map, found by asset id. Without `as const` the pair would be typed as an array,
 * which `Map` does not take. Total and unlocked are equal, so nothing is held back.
 */
const balanceOf = (asset: Asset, unlocked: bigint) =>
  [asset.id, new AssetBalance({ asset, total: unlocked, unlocked })] as const;
/**
 * In atomic units: the long token has 98,765,432.1. Other assets, such as the accented one, have
 * no entry, which shows them without a known balance.
 */
const balances = new Map([
  balanceOf(VerifiedAssets.zano, 1_234_567_890_000_000_000n),
  balanceOf(staked, 1_234_567_890n),
  balanceOf(bitcoinCash, 1_234_567_890_000n),
  balanceOf(long, 98_765_432_100_000n),
]);
const press = () => {};

/**
 * Keeps the choice, as the picker only shows what it is given. `first` counts at mounting alone,
 * and each picker has a choice of its own.
 */
function LivePicker({ first }: { first: Asset }) {
  const [selected, select] = useState(first);
  return <AssetDropdownPicker assets={assets} selected={selected} onChanged={select} balances={balances} />;
}

/**
 * The menu stands here without its picker, so a choice in it changes nothing. The last two swap
 * rows leave out the balance, which then counts as zero and is not shown.
 */
export default function Assets() {
  return (
    <Samples>
      <Sample title="Logos">
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 10 }}>
          {assets.map((asset) => (
            <AssetLogo key={asset.id} asset={asset} size={34} />
          ))}
        </div>
      </Sample>
      <Sample title="Asset picker">
        <LivePicker first={staked} />
      </Sample>
      <Sample title="Asset picker, long names">
        <LivePicker first={long} />
      </Sample>
      <Sample title="The picker's menu">
        <div role="menu" style={{ overflow: 'clip', borderRadius: 18 }}>
          <AssetMenuItems
            assets={assets.slice(0, 5)}
            selected={VerifiedAssets.zano}
            balances={balances}
            onChosen={press}
          />
        </div>
      </Sample>
      <Sample title="Assets to swap">
        <SwapAssetRow
          assetKey="ZANO:ZANO"
          asset={VerifiedAssets.zano}
          network="Zano"
          selected
          balance={1_500_000_000_000n}
          onTap={press}
        />
        <SwapAssetRow
          assetKey="BCH:BCH"
          asset={bitcoinCash}
          network="Bitcoin Cash"
          selected={false}
          balance={1_234_567_890_000n}
          onTap={press}
        />
        <SwapAssetRow assetKey="JITOSOL:SOL" asset={staked} network="Solana" selected={false} onTap={press} />
        <SwapAssetRow assetKey="LONG:SOL" asset={long} network="Solana" selected={false} onTap={press} />
      </Sample>
    </Samples>
  );
}
