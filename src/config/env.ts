import {
  apiEndpoint,
  dollarTokenEndpoint,
  moonPayHost,
  moonPayPageHosts,
  tronGridUrl,
  zanoApiUrl,
} from './deployment';

let values: ReadonlyMap<string, string> = new Map();

/** The optional ".env" file. Every key may be missing; a value that is present but empty counts as missing. */
export const Env = {
  /** Rejects when the file can't be read; every getter then gives its default. */
  async load(readFile: () => Promise<string>): Promise<void> {
    values = parseEnv(await readFile());
  },

  get heliusApiKey(): string {
    return Env.optional('HELIUS_API_KEY', '');
  },

  get walletConnectProjectId(): string {
    return Env.optional('WALLETCONNECT_PROJECT_ID', '');
  },

  get dozovProxyBase(): string {
    return Env.optional('DOZOV_PROXY_BASE', apiEndpoint);
  },

  get zaruziApiUrl(): string {
    return Env.optional('ZARUZI_API_URL', apiEndpoint);
  },

  get tdSwapServerUrl(): string {
    return Env.optional('TD_SWAP_SERVER_URL', dollarTokenEndpoint);
  },

  /** Where that server's own wallet is on Zano: the other side of swaps there. */
  get tdSwapServerAddress(): string {
    return Env.optional('TD_SWAP_SERVER_ADDRESS', '');
  },

  /** The one contract on Ethereum that deposits into the dollar bridge go to. */
  get bridgeEthereumRouter(): string {
    return Env.optional('BRIDGE_ETHEREUM_ROUTER', '');
  },

  get bridgeTronRouter(): string {
    return Env.optional('BRIDGE_TRON_ROUTER', '');
  },

  /** The one key, in base64, that seals the notes of those deposits. Without it the bridge is believed. */
  get bridgeNoteKey(): string {
    return Env.optional('BRIDGE_NOTE_KEY', '');
  },

  get solanaProxyUrl(): string {
    return Env.optional('SOLANA_PROXY_URL', apiEndpoint);
  },

  get tronHistoryApiUrl(): string {
    return Env.optional('TRON_HISTORY_API_URL', apiEndpoint);
  },

  /** What web apps for Tron ask about the chain. */
  get tronPageNodeUrl(): string {
    return Env.optional('TRON_PAGE_NODE_URL', tronGridUrl);
  },

  get tronPageEventServerUrl(): string {
    return Env.optional('TRON_PAGE_EVENT_SERVER_URL', tronGridUrl);
  },

  get tronGridApiKey(): string {
    return Env.optional('TRONGRID_API_KEY', '');
  },

  get ethHistoryApiUrl(): string {
    return Env.optional('ETH_HISTORY_API_URL', apiEndpoint);
  },

  get etherscanApiKey(): string {
    return Env.optional('ETHERSCAN_API_KEY', '');
  },

  get googleServerClientId(): string {
    return Env.optional('GOOGLE_SERVER_CLIENT_ID', '');
  },

  get zanoApiUrl(): string {
    return Env.optional('ZANO_API_URL', zanoApiUrl);
  },

  get notesApiUrl(): string {
    return Env.optional('NOTES_API_URL', apiEndpoint);
  },

  get rampIpObserverUrl(): string {
    return Env.optional('RAMP_IP_OBSERVER_URL', '');
  },

  /** With all hosts below it. */
  get moonPayHost(): string {
    return Env.optional('MOONPAY_HOST', moonPayHost).toLowerCase();
  },

  /** Separated by commas in the file. */
  get moonPayPageHosts(): readonly string[] {
    const hosts = Env.optional('MOONPAY_PAGE_HOSTS', moonPayPageHosts.join());
    return hosts.toLowerCase().split(/[\s,]+/);
  },

  optional(key: string, fallback: string): string {
    return values.get(key) || fallback;
  },
};

/** One `KEY=value` a line; "#" begins a comment line; quotes around a whole value are dropped. */
export function parseEnv(text: string): Map<string, string> {
  const values = new Map<string, string>();
  for (const line of text.split(/\r\n|\n|\r/)) {
    const match = /^\s*(?:export\s+)?([A-Za-z_][A-Za-z0-9_]*)\s*=\s*(.*?)\s*$/.exec(line);
    if (match?.[1] && match[2] !== undefined) {
      values.set(match[1], match[2].replace(/^(["'])(.*)\1$/, '$2'));
    }
  }
  return values;
}
