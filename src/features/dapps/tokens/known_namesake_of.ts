import type { Asset } from '#/core/assets/asset';
import { sanitizeTokenText } from '#/core/assets/sanitize_token_text';
import { verifiedAssets } from '#/core/assets/verified_assets';

/** Letters of other scripts that look the same to people, by the one that they pass for. */
const lookAlikes: Readonly<Record<string, string>> = {
  A: '\u0391\u0410\u13aa\ua4ee',
  B: '\u0392\u0412\u13f4\ua4d0',
  C: '\u03f9\u0421\u13df\ua4da',
  D: '\u13a0\ua4d3',
  E: '\u0395\u0415\u13ac\ua4f0',
  F: '\ua4dd',
  G: '\u13c0\ua4d6',
  H: '\u0397\u041d\u13bb\ua4e7',
  I: '\u0399\u0406\u04c01|\ua4f2',
  J: '\u037f\u0408\u13ab\ua4d9',
  K: '\u039a\u041a\u13e6\ua4d7',
  L: '\u13de\ua4e1',
  M: '\u039c\u041c\u13b7\ua4df',
  N: '\u039d\ua4e0',
  O: '\u039f\u041e\u05550\ua4f3',
  P: '\u03a1\u0420\u13e2\ua4d1',
  R: '\u13a1\ua4e3',
  S: '\u0405\u054f\u13da\ua4e2',
  T: '\u03a4\u0422\u20ae\u13a2\ua4d4',
  U: '\u054d\ua4f4',
  V: '\u13d9\ua4e6',
  W: '\u13b3\ua4ea',
  X: '\u03a7\u0425\ua4eb',
  Y: '\u03a5\u0423\u04ae\u13a9\ua4ec',
  Z: '\u0396\u13c3\ua4dc',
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
