import { toEip55Address } from '../address/codecs/to_eip55_address';
import type { CoinName, CoinType } from '../coins/coin_type';
import type { Asset } from './asset';
import { builtInTokensOf } from './built_in_tokens_of';
import { type TokenChain, tokenIdOf } from './token_chains';

export type TokenAddressKind = 'contract' | 'mint';

/** How a chain names the tokens that users add by their address. */
export interface ContractTokenSpec {
  readonly addressKind: TokenAddressKind;
  /** The name of the `CoinType`. */
  readonly chain: CoinName;
  readonly network: 'mainnet';
  readonly networkName: string;
  readonly standard: string;
  readonly addressHint: string;
  /** What one character of an address may be. */
  readonly addressCharacter: RegExp;
  readonly assetIdFor: (address: string) => string;
  /** The address as the token's `Asset` has it. */
  readonly normalize: (address: string) => string;
  readonly builtInTokens: readonly Asset[];
}

const base58Character = /[1-9A-HJ-NP-Za-km-z]/;

/** One for each chain whose tokens users can add. */
type Specs = { readonly [Coin in CoinName]: Coin extends TokenChain ? ContractTokenSpec : null };

const specs: Specs = {
  zano: null,
  monero: null,
  bitcoin: null,
  ethereum: {
    addressKind: 'contract',
    chain: 'ethereum',
    network: 'mainnet',
    networkName: 'Ethereum',
    standard: 'ERC-20',
    addressHint: '0x…',
    addressCharacter: /[0-9a-fA-Fx]/,
    assetIdFor: (address) => tokenIdOf('ethereum', address.trim()),
    normalize: toEip55Address,
    builtInTokens: builtInTokensOf('ethereum'),
  },
  zcash: null,
  tron: {
    addressKind: 'contract',
    chain: 'tron',
    network: 'mainnet',
    networkName: 'TRON',
    standard: 'TRC-20',
    addressHint: 'T…',
    addressCharacter: base58Character,
    assetIdFor: (address) => tokenIdOf('tron', address.trim()),
    normalize: (address) => address.trim(),
    builtInTokens: builtInTokensOf('tron'),
  },
  bitcoinCash: null,
  solana: {
    addressKind: 'mint',
    chain: 'solana',
    network: 'mainnet',
    networkName: 'Solana',
    standard: 'SPL',
    addressHint: '',
    addressCharacter: base58Character,
    assetIdFor: (address) => tokenIdOf('solana', address.trim()),
    normalize: (address) => address.trim(),
    builtInTokens: builtInTokensOf('solana'),
  },
};

/** Null for chains without such tokens. */
export function contractTokenSpecFor(coin: CoinType): ContractTokenSpec | null {
  return specs[coin.name];
}
