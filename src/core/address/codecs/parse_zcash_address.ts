/*
 * Reads a Zcash address of the main network and gives, for each pool, the address that reaches it.
 * parseZcashAddress tests the pattern, then read picks a decoder by the first letters; whatever
 * fails below throws, and the one catch turns that into null. A unified address is split into its
 * items, and each known one is encoded again as an address of its own.
 */
import { concatBytes, equalBytes } from '@noble/curves/utils.js';
import { bech32, bech32m, createBase58check } from '@scure/base';
import { sha256 } from '../../crypto/sha256';
import { ZcashProtocol } from '../../money/coin_protocol';
import { decodeUnified, encodeUnified, unifiedTypes } from './unified_encoding';

/** The address of each pool that a unified address stands for. One of Orchard alone is a unified address again. */
export interface ZcashReceivers {
  readonly transparent: string | null;
  readonly sapling: string | null;
  readonly orchard: string | null;
}

export interface ZcashAddress {
  /** "tex": takes only payments from transparent funds. */
  readonly kind: 'unified' | 'sapling' | 'transparent' | 'tex';
  readonly receivers: ZcashReceivers;
}

const none: ZcashReceivers = { transparent: null, sapling: null, orchard: null };
const base58 = createBase58check(sha256);

const publicKeyHashStart = Uint8Array.of(0x1c, 0xb8);
const scriptHashStart = Uint8Array.of(0x1c, 0xbd);
const hashLength = 20;
const shieldedLength = 43;

/** Reads an address of the main network with its checksum. Null: it isn't one, or has a mistake in it. */
export function parseZcashAddress(text: string): ZcashAddress | null {
  if (!ZcashProtocol.mainnetAddressPattern.test(text)) {
    return null;
  }
  try {
    return read(text);
  } catch {
    return null; // The way in which the decoders say that it is none.
  }
}

function read(text: string): ZcashAddress {
  if (text.startsWith('u1')) {
    return { kind: 'unified', receivers: unifiedReceivers(text) };
  }
  if (text.startsWith('zs1')) {
    // Decoded just for its checks; the text itself is the receiver.
    checkLength(decodeBech32(bech32, 'zs', text), shieldedLength);
    return { kind: 'sapling', receivers: { ...none, sapling: text } };
  }
  if (text.startsWith('tex1')) {
    const hash = checkLength(decodeBech32(bech32m, 'tex', text), hashLength);
    // The hash is written as the "t1" address that shares it, so `kind` alone still tells that the
    // payment must come from transparent funds.
    return { kind: 'tex', receivers: { ...none, transparent: transparentAddress(publicKeyHashStart, hash) } };
  }
  // Whatever has none of the prefixes above is read as base58: 2 bytes of start and 20 of hash,
  // with the checksum already taken off.
  const bytes = checkLength(base58.decode(text), publicKeyHashStart.length + hashLength);
  // The letters and the decoded start must agree: "t1" goes with a public key hash, anything else
  // has to be a script hash.
  if (!equalBytes(bytes.subarray(0, 2), text.startsWith('t1') ? publicKeyHashStart : scriptHashStart)) {
    throw new RangeError('of another network');
  }
  return { kind: 'transparent', receivers: { ...none, transparent: text } };
}

function unifiedReceivers(text: string): ZcashReceivers {
  const items = decodeUnified('u', text);
  const publicKeyHash = items.get(unifiedTypes.publicKeyHash);
  const scriptHash = items.get(unifiedTypes.scriptHash);
  const sapling = items.get(unifiedTypes.sapling);
  const orchard = items.get(unifiedTypes.orchard);
  // Types from 0xe0 on mean something that a payer has to understand.
  const isUnderstood = [...items.keys()].every((type) => type < 0xe0 || type > 0xfc);
  // Refuses two transparent receivers at once, and an address without a shielded one. A type such
  // as 0xe0 refuses the whole address, while an unknown type 4 is passed over.
  if (!isUnderstood || (publicKeyHash && scriptHash) || !(sapling || orchard)) {
    throw new RangeError('not to be paid');
  }
  return {
    transparent: publicKeyHash
      ? transparentAddress(publicKeyHashStart, checkLength(publicKeyHash, hashLength))
      : scriptHash
        ? transparentAddress(scriptHashStart, checkLength(scriptHash, hashLength))
        : null,
    sapling: sapling
      ? bech32.encode('zs', bech32.toWords(checkLength(sapling, shieldedLength)), false)
      : null,
    orchard: orchard
      ? encodeUnified('u', new Map([[unifiedTypes.orchard, checkLength(orchard, shieldedLength)]]))
      : null,
  };
}

function decodeBech32(code: typeof bech32 | typeof bech32m, prefix: string, text: string): Uint8Array {
  // `false` lifts the library's limit of 90 characters.
  const decoded = code.decode(text as `${string}1${string}`, false);
  // The last "1" ends the prefix, so a text that begins with "zs1" can still decode to a longer
  // prefix.
  if (decoded.prefix !== prefix) {
    throw new RangeError('of another kind');
  }
  return code.fromWords(decoded.words);
}

/**
 * Throws instead of returning null, so that calls can be nested and parseZcashAddress handles the
 * failure.
 */
function checkLength(bytes: Uint8Array, length: number): Uint8Array {
  if (bytes.length !== length) {
    throw new RangeError('of another length');
  }
  return bytes;
}

const transparentAddress = (start: Uint8Array, hash: Uint8Array) => base58.encode(concatBytes(start, hash));
