import { showInvisible } from './show_invisible';

/** As long as names on the web can be. */
const longest = 253;

/**
 * For whom a page says that a message is, fit to stand in the wallet's own sentence: one word, however much the page has
 * written there. Its end tells whose it is.
 */
export function shownDomain(domain: string): string {
  const name = domain.trim().split(/\s+/).at(-1) ?? '';
  return showInvisible(name.length > longest ? `…${name.slice(-longest)}` : name);
}
