import { withoutControlCharacters } from '../utils/without_control_characters';
import { type Asset, areDecimals } from './asset';
import { sanitizeTokenText } from './sanitize_token_text';
import { tokenChains, tokenIdOf } from './token_chains';
import { verifiedAssets } from './verified_assets';

/** Longer than any that the app gives. */
const longestName = 100;

/**
 * Why a token can't be one of those that the user added, wherever it comes from. Null: it can. One with the contract of a
 * token that the app knows would make other amounts of the same coins.
 */
export function userTokenRefusal({ chain, contract, decimals, id, name, ticker }: Asset): string | null {
  const tokenChain = tokenChains.find((known) => known === chain);
  if (!tokenChain) {
    return 'chain not supported by this build';
  }
  if (contract !== null && id !== tokenIdOf(tokenChain, contract)) {
    return 'id of another token';
  }
  if (verifiedAssets.some((asset) => asset.id === id)) {
    return 'token known to this build';
  }
  if (sanitizeTokenText(ticker) !== ticker || !isName(name)) {
    return 'not named as tokens are';
  }
  return areDecimals(decimals) ? null : 'decimals out of range';
}

function isName(text: string): boolean {
  return text.length <= longestName && withoutControlCharacters(text) === text;
}
