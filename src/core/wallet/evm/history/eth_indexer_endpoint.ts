import { blockscoutUrl, etherscanUrl } from '#/config/deployment';

export interface EthIndexerEndpoint {
  /** For the log. */
  readonly name: string;
  readonly url: string;
  readonly chainId: number | null;
  readonly apiKey: string | null;
}

/** In the order in which they are asked. */
export function ethIndexerEndpoints(apiKey: string, proxyBase: string): readonly EthIndexerEndpoint[] {
  const base = proxyBase.replace(/\/$/, '');
  const open = { chainId: null, apiKey: null };
  return [
    ...(base === '' ? [] : [{ name: 'Rivevir Ovuvor proxy', url: `${base}/eth/history`, ...open }]),
    ...(apiKey === '' ? [] : [{ name: 'Etherscan v2', url: etherscanUrl, chainId: 1, apiKey }]),
    { name: 'Blockscout', url: blockscoutUrl, ...open },
  ];
}
