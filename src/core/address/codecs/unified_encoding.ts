import { concatBytes, equalBytes } from '@noble/curves/utils.js';
import { bech32m } from '@scure/base';
import { f4Jumble, f4Unjumble } from './f4_jumble';

/** Which key or receiver an item of a unified text is. */
export const unifiedTypes = { publicKeyHash: 0, scriptHash: 1, sapling: 2, orchard: 3 } as const;

/** By type. */
export type UnifiedItems = ReadonlyMap<number, Uint8Array>;

type Prefix = 'u' | 'uview';

/** The shortest text that can be mixed. */
const shortest = 48;
const longest = 4_194_368;

/** `items` come with rising types, each shorter than 253 bytes. */
export function encodeUnified(prefix: Prefix, items: UnifiedItems): string {
  const parts = [...items].map(([type, bytes]) => concatBytes(Uint8Array.of(type, bytes.length), bytes));
  return bech32m.encode(prefix, bech32m.toWords(f4Jumble(concatBytes(...parts, paddingOf(prefix)))), false);
}

/** Throws for a text that isn't one, or has a mistake in it. */
export function decodeUnified(prefix: Prefix, text: string): UnifiedItems {
  const decoded = bech32m.decode(text as `${string}1${string}`, false);
  const jumbled = bech32m.fromWords(decoded.words);
  if (decoded.prefix !== prefix || jumbled.length < shortest || jumbled.length > longest) {
    throw new RangeError('of another kind or length');
  }
  const bytes = f4Unjumble(jumbled);
  const end = bytes.length - 16;
  if (!equalBytes(bytes.subarray(end), paddingOf(prefix))) {
    throw new RangeError('wrong padding');
  }
  return readItems(bytes.subarray(0, end));
}

function readItems(bytes: Uint8Array): UnifiedItems {
  const items = new Map<number, Uint8Array>();
  let place = 0;
  let lastType = -1;
  const readNumber = () => {
    const [value, length] = compactSize(bytes.subarray(place));
    place += length;
    return value;
  };
  while (place < bytes.length) {
    const type = readNumber();
    const length = readNumber();
    if (type <= lastType || place + length > bytes.length) {
      throw new RangeError('items out of order or cut off');
    }
    items.set(type, bytes.subarray(place, place + length));
    place += length;
    lastType = type;
  }
  return items;
}

/** A number as Bitcoin writes lengths, and how many bytes it takes. Only the shortest form counts. */
function compactSize(bytes: Uint8Array): readonly [value: number, length: number] {
  const [first = Number.NaN] = bytes;
  if (first < 0xfd) {
    return [first, 1];
  }
  const length = first === 0xfd ? 2 : first === 0xfe ? 4 : Number.NaN;
  const digits = bytes.subarray(1, 1 + length);
  const value = digits.reduceRight((sum, digit) => sum * 256 + digit, 0);
  if (digits.length !== length || value < (length === 2 ? 0xfd : 0x1_0000)) {
    throw new RangeError('a length that is not written as it should be');
  }
  return [value, 1 + length];
}

function paddingOf(prefix: Prefix): Uint8Array {
  const padding = new Uint8Array(16);
  padding.set(new TextEncoder().encode(prefix));
  return padding;
}
