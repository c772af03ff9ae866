import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { tronAddressOf } from '../../address/codecs/tron_address';
import { keccak256 } from '../../crypto/keccak256';
import { sha256 } from '../../crypto/sha256';
import { type SignedTronTransaction, type TronRawTransaction, tronTransactionId } from './tron_transaction';

/** A Tron account with its private key, which never leaves it. */
export class TronAccount {
  readonly base58: string;
  readonly #key: Uint8Array;

  constructor(key: Uint8Array) {
    this.#key = key;
    this.base58 = tronAddressOf(keccak256(secp256k1.getPublicKey(key, false).subarray(1)).subarray(12));
  }

  sign(raw: TronRawTransaction): SignedTronTransaction {
    return { raw, txId: tronTransactionId(raw.bytes), signature: this.signRawData(raw.bytes) };
  }

  /** Signs a transaction that somebody else has built, from its bytes. */
  signRawData(bytes: Uint8Array): Uint8Array {
    return this.#signDigest(sha256(bytes));
  }

  /** The second version of how Tron signs messages. */
  signMessageV2(message: Uint8Array): string {
    const head = utf8ToBytes(`\x19TRON Signed Message:\n${message.length}`);
    return `0x${bytesToHex(this.#signDigest(keccak256(concatBytes(head, message))))}`;
  }

  #signDigest(digest: Uint8Array): Uint8Array {
    const [recovery = 0, ...rs] = secp256k1.sign(digest, this.#key, { prehash: false, format: 'recovered' });
    return Uint8Array.of(...rs, 27 + recovery);
  }
}
