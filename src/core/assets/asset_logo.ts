import { tokenLogoUrl } from '#/config/deployment';
import { Env } from '#/config/env';
import { CoinType } from '../coins/coin_type';
import type { Asset } from './asset';
import { nativeAsset } from './native_asset';
import { verifiedAssets } from './verified_assets';

/** Those of wrapped coins are the coins' own. */
const wrappedLogos: Readonly<Record<string, string>> = {
  BCHX: 'bch',
  BNBX: 'bnb',
  BTCX: 'btc',
  DAIX: 'dai',
  ETHX: 'eth',
  SOLX: 'sol',
  TONX: 'ton',
};

const shippedLogos = new Map(
  [...verifiedAssets, ...CoinType.values.map(nativeAsset)].map(({ id, ticker }) => [
    id,
    `/logos/${wrappedLogos[ticker] ?? ticker.toLowerCase()}.svg`,
  ]),
);

const chainsWithTokenLogos: readonly (string | null)[] = ['ethereum', 'tron', 'solana'];

/**
 * The address of a logo that the app ships. Anyone can give a token the ticker of another, so only the assets that the
 * app knows from the start have one.
 */
export function logoAssetOf({ id }: Pick<Asset, 'id'>): string | null {
  return shippedLogos.get(id) ?? null;
}

/** The address of a token's logo on the network. */
export function logoUrlOf({ chain, network, contract }: Asset): string | null {
  if (network !== 'mainnet' || !contract || !chainsWithTokenLogos.includes(chain)) {
    return null;
  }
  return `${Env.optional('TOKEN_LOGO_URL', tokenLogoUrl)}/blockchains/${chain}/assets/${contract}/logo.png`;
}
