import { dollarTokenAssetId, tokenLogoUrl } from '#/config/deployment';
import { Env } from '#/config/env';
import type { Asset } from './asset';
import { zanoAssetId } from './zano_asset_id';

const logosById: ReadonlyMap<string, string> = new Map([
  [dollarTokenAssetId, 'tdusd-coin-logo'],
  [zanoAssetId, 'zano_logo'],
  ['monero:native', 'monero-xmr-logo'],
  ['ethereum:native', 'eth-logo'],
  ['tron:native', 'trx-logo'],
]);

/** Chains that have no asset but their own coin. */
const logosByChain: ReadonlyMap<string | null, string> = new Map([
  ['bitcoin', 'btc-logo'],
  ['zcash', 'zec-logo'],
]);

const logosByTicker: ReadonlyMap<string, string> = new Map([
  ['BTC', 'btc-logo'],
  ['BTCX', 'btc-logo'],
  ['ETH', 'eth-logo'],
  ['ETHX', 'eth-logo'],
  ['WETH', 'eth-logo'],
  ['BCH', 'bch-logo'],
  ['BCHX', 'bch-logo'],
  ['BNB', 'bnb-logo'],
  ['BNBX', 'bnb-logo'],
  ['DAI', 'dai-logo'],
  ['DAIX', 'dai-logo'],
  ['USDT', 'usdt-logo'],
  ['USDTX', 'usdt-logo'],
  ['USDC', 'usdc-logo'],
  ['USDCX', 'usdc-logo'],
  ['SOL', 'solana-logo'],
  ['SOLX', 'solana-logo'],
  ['SOLANA', 'solana-logo'],
  ['TON', 'ton-logo'],
  ['TONX', 'ton-logo'],
  ['TRX', 'trx-logo'],
  ['TRXX', 'trx-logo'],
  ['ZEC', 'zec-logo'],
  ['ZECX', 'zec-logo'],
]);

const chainsWithTokenLogos: readonly (string | null)[] = ['ethereum', 'tron', 'solana'];

export function logoAssetOf({ id, chain, ticker }: Asset): string | null {
  const logo = logosById.get(id) ?? logosByChain.get(chain) ?? logosByTicker.get(ticker.toUpperCase());
  return logo ? `assets/icons/${logo}.png` : null;
}

export function logoUrlOf({ chain, network, contract }: Asset): string | null {
  if (network !== 'mainnet' || !contract || !chainsWithTokenLogos.includes(chain)) {
    return null;
  }
  return `${Env.optional('TOKEN_LOGO_URL', tokenLogoUrl)}/blockchains/${chain}/assets/${contract}/logo.png`;
}
