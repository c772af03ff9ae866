/*
 * Builds the note that goes with a bridge deposit and seals it so that the holder of the RSA
 * private key can open it. `depositPayloadJson` makes the text, `parseRsaSpkiPublicKey` reads the
 * bridge's key with a small DER reader, and `encryptBridgeEnvelope` joins both into one run of
 * bytes. Key errors surface as `FormatException` before anything is sealed. No state is kept
 * between calls.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import { base64, base64urlnopad } from '@scure/base';
import { bridgeAffiliate } from '#/config/deployment';
import { sealAesGcm } from '#/core/crypto/aes_gcm';
import { secureRandom } from '#/core/crypto/secure_random';
import { FormatException } from '#/toolkit/format_exception';

/** What only the bridge can read: who deposits, and what is paid for it to whom. */
export interface BridgeDepositPayload {
  readonly uuid: string;
  readonly ethAccount: string;
  readonly zanoAddress: string;
  /** Null: tdUSD. */
  readonly destinationAsset: string | null;
  readonly depositAsset: string;
  /** In atomic units of the deposit, whatever it is. */
  readonly amountUsdt: bigint;
  readonly minDaiOut: bigint;
  readonly sourceChain: 'ETHEREUM' | 'TRON';
  readonly tronAccount: string | null;
  /** Milliseconds since the epoch. */
  readonly ts: number;
  /** For an exact payout in tdUSD. */
  readonly destinationAmount: string | null;
  /** For an exact payout in ZANO. */
  readonly exactQuote: string | null;
}

/**
 * Both numbers are big-endian and without leading zeros, the form a JWK wants.
 */
export interface RsaPublicKey {
  readonly modulus: Uint8Array;
  readonly exponent: Uint8Array;
}

const version = 0x11;
const keyLength = 32;
const nonceLength = 12;

/**
 * DER tags, compared as whole bytes.
 */
const sequence = 0x30;
const integer = 0x02;
const bitString = 0x03;

/**
 * Amounts become decimal strings because `JSON.stringify` throws on a bigint. Optional fields that
 * are null or empty are left out altogether, not written as null. The order of the fields is part
 * of the result: the tests compare the whole text.
 */
export function depositPayloadJson(payload: BridgeDepositPayload): string {
  const { destinationAmount, destinationAsset, exactQuote, tronAccount } = payload;
  return JSON.stringify({
    v: 1,
    uuid: payload.uuid,
    ethAccount: payload.ethAccount,
    zanoAddress: payload.zanoAddress,
    ...(destinationAsset && { destinationAsset }),
    depositAsset: payload.depositAsset,
    amountUsdt: `${payload.amountUsdt}`,
    minDaiOut: `${payload.minDaiOut}`,
    sourceChain: payload.sourceChain,
    ...(tronAccount && { tronAccount }),
    gasRefill: 0,
    chainId: 1,
    ts: payload.ts,
    affiliateAddress: bridgeAffiliate.id,
    affiliateFee: bridgeAffiliate.fee,
    ...(destinationAmount && { destinationAmount }),
    ...(exactQuote && { exactQuote }),
  });
}

/** 0x11, the nonce, a new AES key sealed with the bridge's RSA key, and the text sealed with that. */
export async function encryptBridgeEnvelope(text: string, publicKey: RsaPublicKey): Promise<Uint8Array> {
  // Key and nonce are drawn anew for each envelope. GCM loses its protection when a nonce is used
  // twice with the same key, so neither may be cached or passed in.
  const key = secureRandom(keyLength);
  const nonce = secureRandom(nonceLength);
  const sealed = await sealAesGcm(new TextEncoder().encode(text), {
    key,
    nonce,
    associatedData: new Uint8Array(),
  });
  // Web Crypto takes no bare modulus and exponent, so they go in as a JWK, whose numbers are
  // base64url without padding. The hash of OAEP is fixed here and has to be the one with which the
  // bridge unwraps.
  const bridgeKey = await crypto.subtle.importKey(
    'jwk',
    {
      kty: 'RSA',
      n: base64urlnopad.encode(publicKey.modulus),
      e: base64urlnopad.encode(publicKey.exponent),
    },
    { name: 'RSA-OAEP', hash: 'SHA-256' },
    false,
    ['encrypt'],
  );
  const wrapped = await crypto.subtle.encrypt({ name: 'RSA-OAEP' }, bridgeKey, key as BufferSource);
  // With a 2048-bit key: version at 0, nonce at 1 to 12, wrapped key at 13 to 268, then ciphertext
  // and tag. No lengths are written, so the reader has to know the size of the RSA key.
  return concatBytes(Uint8Array.of(version), nonce, new Uint8Array(wrapped), sealed);
}

/** Reads a SubjectPublicKeyInfo in base64, whatever algorithm it names. */
export function parseRsaSpkiPublicKey(text: string): RsaPublicKey {
  // The first value, the algorithm, is skipped. Exactly one more has to follow, the key bits.
  const [, keyBits, ...others] = sequenceIn(bytesOf(text), 'not an SPKI sequence');
  if (!keyBits || others.length > 0) {
    throw new FormatException('not an SPKI sequence');
  }
  if (keyBits.tag !== bitString) {
    throw new FormatException('missing subjectPublicKey bit string');
  }
  // A bit string starts with a byte that counts its unused bits; the inner key begins after it.
  const afterUnusedBits = keyBits.content.subarray(1);
  const [modulus, exponent] = sequenceIn(afterUnusedBits, 'not a PKCS#1 RSAPublicKey');
  if (!modulus || !exponent) {
    throw new FormatException('not a PKCS#1 RSAPublicKey');
  }
  if (modulus.tag !== integer || exponent.tag !== integer) {
    throw new FormatException('modulus or exponent missing');
  }
  return { modulus: unsigned(modulus.content), exponent: unsigned(exponent.content) };
}

interface DerValue {
  readonly tag: number;
  readonly content: Uint8Array;
}

/**
 * `trim` forgives blanks and line breaks around the text. PEM header lines would fail here, as
 * their dashes are not in the alphabet.
 */
function bytesOf(text: string): Uint8Array {
  try {
    return base64.decode(text.trim());
  } catch {
    throw new FormatException('bridge RSA key is not valid base64');
  }
}

/**
 * Gives what lies inside the first value. Empty input has no first value and is refused like a
 * wrong tag.
 */
function sequenceIn(bytes: Uint8Array, otherwise: string): readonly DerValue[] {
  const [value] = derValues(bytes);
  if (value?.tag !== sequence) {
    throw new FormatException(otherwise);
  }
  return derValues(value.content);
}

/** All that lie one after the other. */
function derValues(bytes: Uint8Array): readonly DerValue[] {
  const values: DerValue[] = [];
  for (let at = 0; at < bytes.length; ) {
    const [tag = 0, short = 0] = bytes.subarray(at);
    // Below 0x80 the byte is the length itself; above, it tells how many length bytes follow. So
    // 82 01 0a means two bytes, and 1 * 256 + 10 = 266 bytes of content.
    const lengthBytes = short < 0x80 ? 0 : short - 0x80;
    const start = at + 2 + lengthBytes;
    const length =
      lengthBytes === 0 ? short : bytes.subarray(at + 2, start).reduce((sum, byte) => sum * 256 + byte, 0);
    // Catches a header that is cut off as well, since `start` then already lies past the end.
    if (start + length > bytes.length) {
      throw new FormatException('bridge RSA key failed to parse: it ends too early');
    }
    values.push({ tag, content: bytes.subarray(start, start + length) });
    at = start + length;
  }
  return values;
}

/** Without the zeros that keep it from being negative. */
function unsigned(bytes: Uint8Array): Uint8Array {
  // DER puts a 00 before a number whose top bit is set: 00 c3 … becomes c3 …. A number of nothing
  // but zeros becomes empty.
  const start = bytes.findIndex((byte) => byte !== 0);
  return start < 0 ? new Uint8Array() : bytes.subarray(start);
}
