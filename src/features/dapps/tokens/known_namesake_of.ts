import type { Asset } from '#/core/assets/asset';
import { sanitizeTokenText } from '#/core/assets/sanitize_token_text';
import { verifiedAssets } from '#/core/assets/verified_assets';

/** Letters of other scripts that look the same to people, by the one that they pass for. */
const lookAlikes: Readonly<Record<string, string>> = {
  A: '\u0391\u0410',
  B: '\u0392\u0412',
  C: '\u03f9\u0421',
  D: '\u13a0',
  E: '\u0395\u0415',
  H: '\u0397\u041d',
  I: '\u0399\u0406\u04c01|',
  J: '\u037f\u0408',
  K: '\u039a\u041a',
  M: '\u039c\u041c',
  N: '\u039d',
  O: '\u039f\u041e\u05550',
  P: '\u03a1\u0420',
  S: '\u0405\u054f',
  T: '\u03a4\u0422\u20ae',
  U: '\u054d',
  X: '\u03a7\u0425',
  Y: '\u03a5\u0423\u04ae',
  Z: '\u0396',
};
const passesFor = new Map(
  Object.entries(lookAlikes).flatMap(([letter, others]) => [...others].map((other) => [other, letter])),
);

/** So many make another amount of the one before them. As `nameOf` writes them. */
const thousands = /^[IO\d]{3,}/;

/**
 * The ticker of a coin or token of the chain that the app knows, or its user has added, and for which people can take this one.
 * Null: there is none, or this is it. Other words may stand beside the name: five of "000 USDT" read "5 000 USDT". The wallet
 * lists them by their full names, so "Tether USD" is as good.
 */
export function knownNamesakeOf(
  {
    chain,
    id,
    name: fullName = '',
    ticker,
  }: Pick<Asset, 'chain' | 'id' | 'ticker'> & Partial<Pick<Asset, 'name'>>,
  ownTokens: readonly Asset[] = [],
): string | null {
  const names = [ticker, ...ticker.split(/\s+/), fullName]
    .flatMap((name) => [name, name.replaceAll('l', 'I')].map(nameOf))
    .flatMap((name) => [name, name.replace(thousands, '')])
    .filter((name) => name !== ''); // Some have nothing but a picture.
  const namesake = [...verifiedAssets, ...ownTokens].find(
    (known) =>
      known.chain === chain &&
      known.id !== id &&
      [known.ticker, sanitizeTokenText(known.name)].some((name) => names.includes(nameOf(name))),
  );
  return namesake?.ticker ?? null;
}

/** As people read it, who see neither marks nor blanks. A plus makes another name: honest tokens have it. */
function nameOf(ticker: string): string {
  const letters = ticker
    .normalize('NFKD')
    .toUpperCase()
    .replace(/[^\p{L}\p{N}|+\u20ae]/gu, '');
  return [...letters].map((letter) => passesFor.get(letter) ?? letter).join('');
}
