/*
 * Makes up valid-looking addresses for practice swaps, so that payouts and refunds have somewhere
 * to go that no wallet holds. A table picks the maker by network, and the formats that contain
 * public keys share one source of keys. Everything is random, so two calls practically never give
 * the same address.
 */
import { randomBytes } from 'node:crypto';
import { ed25519 } from '@noble/curves/ed25519.js';
import { base58, base58xmr, bech32, createBase58check } from '@scure/base';
import { encodeCashAddress } from '#/core/address/codecs/encode_cash_address';
import { practiceAddressOf } from '#/core/address/codecs/practice_zano_address';
import { encodeUnified, unifiedTypes } from '#/core/address/codecs/unified_encoding';
import { unusedEvmAddress } from '#/core/address/codecs/unused_evm_address';
import { unusedTronAddress } from '#/core/address/codecs/unused_tron_address';
import { keccak256 } from '#/core/crypto/keccak256';
import { sha256 } from '#/core/crypto/sha256';

const makers: Readonly<Record<string, () => string>> = {
  ZANO: () => practiceAddressOf(unheldKey(), unheldKey()),
  XMR: () => moneroAddressOf(18),
  // The leading 0 is the witness version. It is a five-bit word already, so it stays outside
  // `toWords`, which turns the 20 bytes into 32 words.
  BTC: () => bech32.encode('bc', [0, ...bech32.toWords(randomBytes(20))]),
  ETH: unusedEvmAddress,
  ZEC: () => createBase58check(sha256).encode(Uint8Array.of(0x1c, 0xb8, ...randomBytes(20))),
  TRX: unusedTronAddress,
  BCH: () => encodeCashAddress({ version: 0, hash: randomBytes(20) }),
  SOL: () => base58.encode(unheldKey()),
};

/** A fresh address on a network of the swap assets, for which nobody has the keys. */
export function unheldAddress(network: string): string {
  // Networks without a maker get their name and 32 hexadecimal digits, such as "abc-" and the
  // digits for "ABC".
  return makers[network]?.() ?? `${network.toLowerCase()}-${randomBytes(16).toString('hex')}`;
}

/** With its payment id, which is hexadecimal. */
export function unheldMoneroAddress(paymentId: string): string {
  return moneroAddressOf(19, Buffer.from(paymentId, 'hex'));
}

/**
 * An Orchard receiver is 43 bytes long, and it is the only one in this address.
 */
export function unheldShieldedAddress(): string {
  return encodeUnified('u', new Map([[unifiedTypes.orchard, randomBytes(43)]]));
}

function moneroAddressOf(kind: number, paymentId: Uint8Array = new Uint8Array()): string {
  // The checksum is the first four bytes of the hash over all before it, kind and payment id
  // included. Without a payment id that makes 1 + 32 + 32 + 4 = 69 bytes.
  const content = Uint8Array.of(kind, ...unheldKey(), ...unheldKey(), ...paymentId);
  return base58xmr.encode(Uint8Array.of(...content, ...keccak256(content).subarray(0, 4)));
}

/**
 * The secret key is dropped at once. Deriving the public key, instead of taking 32 random bytes,
 * ensures a real point of the curve.
 */
function unheldKey(): Uint8Array {
  return ed25519.getPublicKey(ed25519.utils.randomSecretKey());
}
