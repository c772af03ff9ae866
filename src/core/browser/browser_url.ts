/** A host without a dot is a slip of the pen, unless it is this device itself. */
const localHosts: ReadonlySet<string> = new Set(['localhost', '127.0.0.1', '[::1]']);

/** The rules for addresses that the whole browser shares. */
export const BrowserUrl = {
  /** What somebody typed, or a bookmark holds, as the one way to write that address. Null: it isn't the web's. */
  normalize(text: string): URL | null {
    const trimmed = text.trim();
    const address = trimmed.includes('://') ? trimmed : `https://${trimmed.replace(/^\/+/, '')}`;
    // `URL` would take the first part of a path for the host that is missing, and a lone number for an IP address.
    const typedHost = /^https?:\/\/([^/\\?#]+)/i.exec(address)?.[1];
    if (!typedHost || !URL.canParse(address)) {
      return null;
    }
    const url = new URL(address);
    const { hostname } = url;
    // Browsers take a sentence with a dot in it for a host, and write its spaces as "%20".
    const isNamed = hostname.includes('.') && typedHost.includes('.') && !hostname.includes('%');
    return isNamed || localHosts.has(hostname) ? url : null;
  },

  /** Whether pages from there may connect to a wallet: nobody on the way can have changed them. */
  isBridgeEligible: ({ protocol, hostname }: URL): boolean =>
    protocol === 'https:' || localHosts.has(hostname),

  /** The text itself when it is no address. A page that a site has made up in the browser is that site's. */
  hostOf(text: string): string {
    if (!URL.canParse(text)) {
      return text;
    }
    const { hostname, origin, protocol } = new URL(text);
    return protocol === 'blob:' && URL.canParse(origin) ? new URL(origin).hostname : hostname;
  },
} as const;
