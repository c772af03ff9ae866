/*
 * Builds a table of assets that callers can reach by key, and a list of the same entries. Native
 * coins come from nativeAsset, the others from two local helpers, onZano and token, which differ
 * in what they put into the asset. Both are function declarations and so are hoisted: the table
 * can call them although they stand below it, which constants holding arrow functions would not
 * allow. The list takes the table's values in the order in which the keys are written, so moving
 * an entry moves it in the list too.
 */
import { dollarTokenAssetId } from '#/config/deployment';
import { CoinType } from '../coins/coin_type';
import { Asset } from './asset';
import { nativeAsset } from './native_asset';
import { type TokenChain, tokenIdOf } from './token_chains';

/** The assets that the app knows from the start, for callers that need a certain one. */
export const VerifiedAssets = {
  tdUsd: onZano(dollarTokenAssetId, 'tdUSD', 'Tindral Dollar', 4, 100n),
  zano: nativeAsset(CoinType.zano),
  ethereum: nativeAsset(CoinType.ethereum),
  tron: nativeAsset(CoinType.tron),
  ethx: onZano(
    '93da681503353509367e241cda3234299dedbbad9ec851de31e900490807bf0c',
    'ETHX',
    'Wrapped Ethereum',
    6,
  ),
  btcx: onZano(
    '040a180aca4194a158c17945dd115db42086f6f074c1f77838621a4927fffa91',
    'BTCX',
    'Wrapped Bitcoin',
    8,
  ),
  bchx: onZano(
    '3de9ad7243afa49e0ade6839e97a9f10a527c4958ece2fc9cb1b87a44032167d',
    'BCHX',
    'Wrapped Bitcoin Cash',
    8,
  ),
  tonx: onZano('bfa6609a94e39f418d9adb000f89edc7bd180fd120f1cd272201220e3070fb4f', 'TONX', 'Wrapped TON', 6),
  solx: onZano(
    '65b3bc549c8bc2c773781d5436f25f7af84644e61baaabd675d9867b007d17b4',
    'SOLX',
    'Wrapped Solana',
    6,
  ),
  bnbx: onZano('6ca3fa07f1b6a75b6e195d2918c32228765968b54ea691c75958affa1c4073fb', 'BNBX', 'Wrapped BNB', 6),
  daix: onZano('24819c4b65786c3ac424e05d9ef4ab212de6222cc73bc5c4b012df5a3107eea4', 'DAIX', 'Wrapped Dai', 6),
  usdtOnEthereum: token('ethereum', '0xdAC17F958D2ee523a2206206994597C13D831ec7', 'USDT', 'Tether USD'),
  usdcOnEthereum: token('ethereum', '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48', 'USDC', 'USD Coin'),
  daiOnEthereum: token(
    'ethereum',
    '0x6B175474E89094C44Da98b954EedeAC495271d0F',
    'DAI',
    'Dai Stablecoin',
    18,
    10_000_000_000_000_000n,
  ),
  usdtOnTron: token('tron', 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', 'USDT', 'Tether USD'),
  solana: nativeAsset(CoinType.solana),
  usdcOnSolana: token('solana', 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v', 'USDC', 'USD Coin'),
  usdtOnSolana: token('solana', 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB', 'USDT', 'Tether USD'),
};

/** The same in the order in which they are registered and listed. */
export const verifiedAssets: readonly Asset[] = Object.values(VerifiedAssets);

/**
 * The id is used as it stands, and neither network nor contract is set. The dust limit counts in
 * atomic units: 100n with the 4 decimals of tdUsd is 0.01 of a token. Without an argument it is
 * zero.
 */
function onZano(id: string, ticker: string, name: string, decimals: number, dustAtomic = 0n): Asset {
  return new Asset({ id, ticker, name, decimals, chain: 'zano', dustAtomic });
}

/**
 * The defaults belong together: with 6 decimals, 10_000n atomic units are 0.01 of a token. A token
 * with other decimals has to pass both, as DAI does: with 18 decimals, 0.01 is
 * 10_000_000_000_000_000n.
 */
function token(
  chain: TokenChain,
  contract: string,
  ticker: string,
  name: string,
  decimals = 6,
  dustAtomic = 10_000n,
): Asset {
  // Derived here and not typed in, so that the id can't drift from the chain and contract stored
  // beside it.
  const id = tokenIdOf(chain, contract);
  return new Asset({ id, ticker, name, decimals, chain, network: 'mainnet', contract, dustAtomic });
}
