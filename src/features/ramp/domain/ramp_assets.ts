import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { type CoinName, CoinType } from '#/core/coins/coin_type';
import type { RampEnvironment } from './ramp_environment';

interface RampAsset {
  readonly asset: Asset;
  /** MoonPay's name for it. */
  readonly code: string;
}

const offered: Partial<Record<CoinName, readonly RampAsset[]>> = {
  bitcoin: [{ asset: nativeAsset(CoinType.bitcoin), code: 'btc' }],
  ethereum: [
    { asset: nativeAsset(CoinType.ethereum), code: 'eth' },
    { asset: VerifiedAssets.usdtOnEthereum, code: 'usdt' },
    { asset: VerifiedAssets.usdcOnEthereum, code: 'usdc' },
  ],
  tron: [
    { asset: nativeAsset(CoinType.tron), code: 'trx' },
    { asset: VerifiedAssets.usdtOnTron, code: 'usdt_trx' },
  ],
  bitcoinCash: [{ asset: nativeAsset(CoinType.bitcoinCash), code: 'bch' }],
};

/** What each chain's wallets can buy and sell, whatever MoonPay offers at the moment. */
export const RampAssets = {
  assetsFor: ({ name }: CoinType): readonly Asset[] => (offered[name] ?? []).map(({ asset }) => asset),

  codeFor: ({ name }: CoinType, assetId: string): string | null =>
    offered[name]?.find(({ asset }) => asset.id === assetId)?.code ?? null,

  /** MoonPay's test mode needs test coins, and the app has none. */
  networkMatches: (_: CoinType, environment: RampEnvironment): boolean => environment === 'production',
} as const;
