import { Asset } from '../assets/asset';
import { sanitizeTokenText } from '../assets/sanitize_token_text';

const mostDecimals = 36;

interface TokenOfHistory {
  readonly contract: string;
  readonly decimals: number | null;
  readonly symbol: string | null;
}

/** A token that only the history knows. Null: the history tells too little of it. */
export function discoveredToken(
  id: string,
  chain: string | null,
  { contract, decimals, symbol }: TokenOfHistory,
): Asset | null {
  const ticker = sanitizeTokenText(symbol);
  if (decimals === null || decimals < 0 || decimals > mostDecimals || ticker === '') {
    return null;
  }
  return new Asset({ id, ticker, name: ticker, decimals, chain, network: 'mainnet', contract });
}
