/** One chain that a web app is offered when it connects. */
interface WcChainSupport {
  /**
   * A CAIP-2 id, which is a namespace, a colon and a reference: `eip155:1` is Ethereum's main
   * network.
   */
  readonly chainId: string;
  /**
   * Method names as they stand in a web app's request, so their spelling and case must match
   * exactly.
   */
  readonly methods: ReadonlySet<string>;
  /**
   * Empty for Solana and Tron; the two for Ethereum are event names from EIP-1193.
   */
  readonly events: ReadonlySet<string>;
  readonly extraProperties: Readonly<Record<string, string>>;
}

/**
 * Main networks only. `forBuild` makes new sets at each call, so callers share none of them. The
 * test expects this order of chains.
 */
export const WcSupport = {
  forBuild(): readonly WcChainSupport[] {
    return [
      {
        chainId: 'eip155:1',
        methods: new Set([
          'eth_sendTransaction',
          'personal_sign',
          'eth_signTypedData_v3',
          'eth_signTypedData_v4',
          'wallet_switchEthereumChain',
          'wallet_watchAsset',
        ]),
        events: new Set(['accountsChanged', 'chainChanged']),
        extraProperties: {},
      },
      {
        chainId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp',
        methods: new Set([
          'solana_getAccounts',
          'solana_requestAccounts',
          'solana_signMessage',
          'solana_signTransaction',
          'solana_signAllTransactions',
          'solana_signAndSendTransaction',
        ]),
        events: new Set(),
        extraProperties: {},
      },
      {
        chainId: 'tron:0x2b6653dc',
        methods: new Set(['tron_signTransaction', 'tron_signMessage']),
        events: new Set(),
        extraProperties: { tron_method_version: 'v1' },
      },
    ];
  },
} as const;
