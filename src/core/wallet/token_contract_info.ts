/** What lies at a contract or mint address. Only a token with a symbol and decimals can be added. */
export interface TokenContractInfo {
  readonly isToken: boolean;
  readonly name: string | null;
  readonly symbol: string | null;
  readonly decimals: number | null;
}

export const notAToken: TokenContractInfo = { isToken: false, name: null, symbol: null, decimals: null };
