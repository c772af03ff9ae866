import type { Asset } from './asset';

/** The same everywhere, whatever the device's language. */
export function compareTickers(a: Asset, b: Asset): number {
  const [first, second] = [a.ticker.toLowerCase(), b.ticker.toLowerCase()];
  return first === second ? 0 : first < second ? -1 : 1;
}
