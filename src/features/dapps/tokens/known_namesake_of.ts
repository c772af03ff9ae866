import type { Asset } from '#/core/assets/asset';
import { sanitizeTokenText } from '#/core/assets/sanitize_token_text';
import { verifiedAssets } from '#/core/assets/verified_assets';

const alphabet = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
/** Where letters in round or square boxes begin. */
const boxedLetters = [0x1f150, 0x1f170, 0x1f1e6];
/** Letters of other scripts, and signs, that look the same to people, by the one that they pass for. */
const lookAlikes: Readonly<Record<string, string>> = {
  A: '\u0391\u0410\u13aa\ua4ee\u15c5\u15e9',
  B: '\u0392\u0412\u13f4\ua4d0\u042c\u13cf\u1472\u15f7\u0e3f\u20bf',
  C: '\u03f9\u0421\u13df\ua4da\u2ca4\u03c2\u1455\u20b5\u00a2\u04aa\u{10415}',
  D: '\u13a0\ua4d3\u13e7\u146f\ua4d2\u15de\u15ea\u0501\u2202',
  E: '\u0395\u0415\u13ac\ua4f0\u04bc\u0404\u03a3\u039e\u20ac\u2d39\u212e',
  F: '\ua4dd\u03dc\u15b4\u0584\u20a3',
  G: '\u13c0\ua4d6\u050c\u13fb\u0581\u161c\u20b2\u13f3',
  H: '\u0397\u041d\u13bb\ua4e7\u13c2\u2c8e\u157c\u13f2\u04a2\u04c9\u04c7\u04ba\u0570',
  I: '\u0399\u0406\u04c01|\ua4f2\u13a5\u2c92\ua646\u0661\u06f1\u05d5\u05df\u0627\u01c0',
  J: '\u037f\u0408\u13ab\ua4d9\u148d',
  K: '\u039a\u041a\u13e6\ua4d7\u2c94\u049a\u049e\u16d5\u20ad',
  L: '\u13de\ua4e1\u2cd0\u14aa\u00a3',
  M: '\u039c\u041c\u13b7\ua4df\u03fa\u2c98\u15f0\u04cd\u20a5',
  N: '\u039d\ua4e0\u2c9a\u0578\u057c\u03b7\u144e\u20a6\u0418\u043f',
  O: '\u039f\u041e\u05550\ua4f3\u2c9e\u0398\u04e8\u0472\u13be\u13eb\u13a4\u03c3\u3007\u25cb\u25ef\u0966\u09e6\u0a66\u0ae6\u0b66\u0be6\u0c66\u0ce6\u0d66\u0e50\u0ed0\u1040\u07c0\u0665\u06f5\u05e1\u0647\u101d\u0d20\u0b20\u10ff\u2d54\u12d0\u{10404}\u{104c2}',
  P: '\u03a1\u0420\u13e2\ua4d1\u2ca2\u146d\u20b1',
  Q: '\u051b\u051a\u0563\u0566',
  R: '\u13a1\ua4e3\u2c85\u0433\u13d2\u1587\u042f\u1d26',
  S: '\u0405\u054f\u13da\ua4e2\u13d5\u1515\u20b4\u00a7\u{10420}',
  T: '\u03a4\u0422\u20ae\u13a2\ua4d4\u2ca6\u04ac\u20b8\u22a4',
  U: '\u054d\ua4f4\u144c\u13cc\u03c5\u222a\u028b\u1200\u{104ce}',
  V: '\u13d9\ua4e6\u0474\u142f\u03bd\u2228',
  W: '\u13b3\ua4ea\u051c\u13d4\u03c9\u0460\u0561\u15ef\u20a9',
  X: '\u03a7\u0425\ua4eb\u166d\u2cac\u04b2\u00d7\u2d5d\u16b7',
  Y: '\u03a5\u0423\u04ae\u13a9\ua4ec\u2ca8\u13cd\u04b0\u03b3\u10e7\u00a5\u13bd',
  Z: '\u0396\u13c3\ua4dc\u1614',
};
const passesFor = new Map([
  ...Object.entries(lookAlikes).flatMap(([letter, others]) =>
    [...others].map((other) => [other, letter] as const),
  ),
  ...boxedLetters.flatMap((start) =>
    alphabet.map((letter, place) => [String.fromCodePoint(start + place), letter] as const),
  ),
]);
/** What people can read as something else beside it. */
const ambiguous = [
  ['l', 'I'],
  ['$', 'S'],
  ['5', 'S'],
  ['8', 'B'],
  ['vv', 'w'],
  ['rn', 'm'],
] as const;
/** Dictionaries have small capitals, and letters with strokes or hooks, behind the plain letter. */
const { compare } = new Intl.Collator('en', { sensitivity: 'base' });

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
  const written = ambiguous.reduce<readonly string[]>(
    (readings, [mark, letter]) => [
      ...new Set(readings.flatMap((name) => [name, name.replaceAll(mark, letter)])),
    ],
    [ticker, ...ticker.split(/\s+/), fullName],
  );
  const names = new Set(written.map(nameOf).flatMap((name) => [name, name.replace(thousands, '')]));
  names.delete(''); // Some have nothing but a picture.
  const namesake = [...verifiedAssets, ...ownTokens].find(
    (known) =>
      known.chain === chain && known.id !== id && knownNamesOf(known).some((name) => names.has(name)),
  );
  return namesake?.ticker ?? null;
}

/** People can have thousands of tokens, and each of them is compared with all others. */
const knownNames = new WeakMap<Asset, readonly string[]>();

function knownNamesOf(known: Asset): readonly string[] {
  const names =
    knownNames.get(known) ??
    [known.ticker, sanitizeTokenText(known.name)]
      .filter((name) => !name.endsWith('…')) // Of many long names only the end differs, which was cut off.
      .flatMap((name) => [name, name.replaceAll('l', 'I')])
      .map(nameOf);
  knownNames.set(known, names);
  return names;
}

/** As people read it, who see neither marks nor blanks. A plus makes another name: honest tokens have it. */
function nameOf(ticker: string): string {
  // Some look like one letter, and are taken apart into another.
  return shapesOf(shapesOf(ticker).normalize('NFKD'))
    .toUpperCase()
    .replace(/[^\p{L}\p{N}+]/gu, '')
    .replace(
      /(?![A-Z])\p{Script=Latin}/gu,
      (letter) => alphabet.findLast((plain) => compare(plain, letter) <= 0) ?? '',
    );
}

function shapesOf(text: string): string {
  return [...text]
    .map((letter) => passesFor.get(letter) ?? passesFor.get(letter.toUpperCase()) ?? letter)
    .join('');
}
