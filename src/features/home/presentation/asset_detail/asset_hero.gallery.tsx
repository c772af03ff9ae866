/*
 * Shows parts of an asset's page in states that a full page with ordinary figures does not reach:
 * heroes with missing or very long figures, a chart that rises and falls, and actions without swap
 * and buy.
 */
import { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { AssetActions } from './asset_actions';
import { AssetHero } from './asset_hero';
import { AssetPriceChart } from './asset_price_chart';

const press = () => {};

export default function AssetHeroGallery({ coin }: GalleryPageProps) {
  const native = nativeAsset(coin);
  // With six decimals, the total of the longest sample reads 1,234,567,890,123.456789 in front of
  // this ticker.
  const token = new Asset({
    id: 'token',
    ticker: 'wstEURO',
    name: 'Wrapped liquid staked Euro',
    decimals: 6,
  });
  // A null value leaves out the dollar line, while 0 is still shown; a null total becomes a dash.
  // Without a name, the ticker is the title.
  const heroes = {
    'Without a price': { asset: native, total: 12_345n * 10n ** BigInt(native.decimals - 2), usdValue: null },
    'Nobody knows the balance': { asset: native, total: null, usdValue: null },
    'At its longest': { asset: token, total: 1_234_567_890_123_456_789n, usdValue: 1_234_567_890_123.45 },
    'Without a name': { asset: token.copyWith({ ticker: 'a1b2c3…', name: '' }), total: 0n, usdValue: 0 },
  };
  return (
    <Samples>
      {Object.entries(heroes).map(([title, hero]) => (
        <Sample key={title} title={title}>
          <AssetHero {...hero} onBack={press} />
        </Sample>
      ))}
      <Sample title="A price that moved">
        <div style={{ height: 140 }}>
          <AssetPriceChart series={[4, 5, 3, 6, 8, 7, 9, 6, 7, 11]} color="var(--accent-primary)" />
        </div>
      </Sample>
      <Sample title="Where nothing is exchanged">
        <AssetActions onSend={press} onReceive={press} />
      </Sample>
    </Samples>
  );
}
