import { Asset } from '#/core/assets/asset';
import { sanitizeTokenText } from '#/core/assets/sanitize_token_text';
import type { TokenContractInfo } from '#/core/wallet/token_contract_info';

interface TokenSuggestion extends Pick<TokenContractInfo, 'name' | 'symbol'> {
  readonly id: string;
  readonly chain: 'ethereum' | 'tron';
  readonly contract: string;
  readonly decimals: number;
  /** What the page calls it, for contracts that have no symbol. */
  readonly pageSymbol: unknown;
}

export interface SuggestedToken {
  readonly token: Asset;
  /** The contract has no symbol, so this one is the site's word. */
  readonly isNamedBySite: boolean;
}

/** The token that a page wants the wallet to show, as its contract describes it. */
export function suggestedTokenOf({ name, pageSymbol, symbol, ...token }: TokenSuggestion): SuggestedToken {
  const ownSymbol = sanitizeTokenText(symbol);
  const siteSymbol = sanitizeTokenText(typeof pageSymbol === 'string' ? pageSymbol : null);
  const ticker = ownSymbol || siteSymbol || `${token.contract.slice(0, 6)}…`;
  return {
    token: new Asset({ ...token, network: 'mainnet', ticker, name: sanitizeTokenText(name) || ticker }),
    isNamedBySite: ownSymbol === '' && siteSymbol !== '',
  };
}
