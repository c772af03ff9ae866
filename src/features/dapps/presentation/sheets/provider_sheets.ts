/** What the sheets of a chain say and how their keys begin. */
export interface ProviderSheets {
  /** "Ethereum" */
  readonly network: string;
  /** "eth" gives keys such as "eth_connect_approve". */
  readonly keyPrefix: 'eth' | 'solana' | 'tron';
  readonly connectBody: (host: string) => string;
  readonly signBody: (host: string) => string;
}
