/** The address as native engines take it: `'https://node.test:443/'` gives `'node.test:443'`. */
export function engineNodeAddress(url: string): string {
  return url
    .trim()
    .replace(/^.*?:\/\//s, '')
    .replace(/\/+$/, '');
}
