/**
 * Fills a fixed sign-in text from optional fields. A field that is left out or undefined takes its
 * default, so a test names only what it wants to vary; an empty string is kept.
 */
interface SignIn {
  readonly domain?: string;
  readonly address?: string;
  readonly uri?: string;
  readonly nonce?: string;
  readonly chain?: string;
  readonly expiry?: string;
}

/** As sites have it signed when somebody logs in. */
export function signInMessage({
  domain = 'shop.example',
  address = 'zano-address',
  uri = 'https://shop.example/login',
  nonce = '12345678',
  chain = 'zano:mainnet',
  expiry = '2100-01-01T00:00:00Z',
}: SignIn = {}): string {
  return `${domain} wants you to sign in with your Zano account:
${address}

Welcome to the shop.

URI: ${uri}
Version: 1
Chain ID: ${chain}
Nonce: ${nonce}
Expiration Time: ${expiry}`;
}
