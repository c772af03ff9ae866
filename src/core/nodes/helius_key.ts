import { heliusDomain } from '#/config/preset_nodes';

/** Whether the address belongs to the provider that takes the key. */
export function isHeliusHost(url: string): boolean {
  const host = URL.canParse(url) ? new URL(url).hostname.toLowerCase() : '';
  return host === heliusDomain || host.endsWith(`.${heliusDomain}`);
}

/** The address with the key, where it belongs; any other address stays as it is. */
export function withHeliusKey(url: string, key: string): string {
  if (key === '' || !isHeliusHost(url)) {
    return url;
  }
  const withKey = new URL(url);
  withKey.searchParams.set('api-key', key);
  return withKey.href;
}

/** The text without keys, for logs and error messages. */
export function stripApiKey(text: string, key: string): string {
  const stripped = text.replace(/(api[-_]?key=)[^&#\s"']+/gi, '$1<key>');
  return key === '' ? stripped : stripped.replaceAll(key, '<key>');
}
