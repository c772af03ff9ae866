import { dollarTokenAssetId, tokenLogoUrl } from '#/config/deployment';
import { Env } from '#/config/env';
import type { Asset } from './asset';
import { zanoAssetId } from './zano_asset_id';

const logosById: ReadonlyMap<string, string> = new Map([
  [dollarTokenAssetId, 'tdusd'],
  [zanoAssetId, 'zano'],
  ['monero:native', 'xmr'],
  ['ethereum:native', 'eth'],
  ['tron:native', 'trx'],
]);

/** Chains that have no asset but their own coin. */
const logosByChain: ReadonlyMap<string | null, string> = new Map([
  ['bitcoin', 'btc'],
  ['zcash', 'zec'],
]);

const logosByTicker: ReadonlyMap<string, string> = new Map([
  ['BTC', 'btc'],
  ['BTCX', 'btc'],
  ['ETH', 'eth'],
  ['ETHX', 'eth'],
  ['WETH', 'eth'],
  ['BCH', 'bch'],
  ['BCHX', 'bch'],
  ['BNB', 'bnb'],
  ['BNBX', 'bnb'],
  ['DAI', 'dai'],
  ['DAIX', 'dai'],
  ['USDT', 'usdt'],
  ['USDTX', 'usdt'],
  ['USDC', 'usdc'],
  ['USDCX', 'usdc'],
  ['SOL', 'sol'],
  ['SOLX', 'sol'],
  ['SOLANA', 'sol'],
  ['TON', 'ton'],
  ['TONX', 'ton'],
  ['TRX', 'trx'],
  ['TRXX', 'trx'],
  ['ZEC', 'zec'],
  ['ZECX', 'zec'],
]);

const chainsWithTokenLogos: readonly (string | null)[] = ['ethereum', 'tron', 'solana'];

export function logoAssetOf({ id, chain, ticker }: Asset): string | null {
  const logo = logosById.get(id) ?? logosByChain.get(chain) ?? logosByTicker.get(ticker.toUpperCase());
  return logo ? `/logos/${logo}.svg` : null;
}

export function logoUrlOf({ chain, network, contract }: Asset): string | null {
  if (network !== 'mainnet' || !contract || !chainsWithTokenLogos.includes(chain)) {
    return null;
  }
  return `${Env.optional('TOKEN_LOGO_URL', tokenLogoUrl)}/blockchains/${chain}/assets/${contract}/logo.png`;
}
