import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { addr, eip191Signer, Transaction } from 'micro-eth-signer';
import type { Eip1559Fees } from './evm_fees';

export interface Eip1559Fields extends Eip1559Fees {
  readonly data: Uint8Array;
  readonly gasLimit: bigint;
  readonly nonce: bigint;
  readonly to: string;
  readonly value: bigint;
}

export interface SignedEvmTransaction {
  /** As nodes take it. */
  readonly raw: string;
  readonly hash: string;
}

/** What a signed transaction offers. */
export function feesIn(raw: string): Eip1559Fees {
  const { maxFeePerGas, maxPriorityFeePerGas } = Transaction.fromHex(raw).raw as Eip1559Fees;
  return { maxFeePerGas, maxPriorityFeePerGas };
}

/** What a signed transaction does. */
export function callIn(raw: string): { readonly to: string; readonly value: bigint; readonly data: string } {
  return Transaction.fromHex(raw).raw;
}

/** An Ethereum account with its private key, which never leaves it. */
export class EvmAccount {
  /** With its checksum. */
  readonly address: string;
  readonly #key: Uint8Array;

  constructor(key: Uint8Array) {
    this.#key = key;
    this.address = addr.fromPrivateKey(key);
  }

  /** For Ethereum's own chain. Throws for fees that no payment is worth, whoever named them. */
  signEip1559({ data, ...fields }: Eip1559Fields): SignedEvmTransaction {
    const signed = Transaction.prepare({ ...fields, chainId: 1n, data: `0x${bytesToHex(data)}` }).signBy(
      this.#key,
      false,
    );
    return { raw: signed.toHex(), hash: signed.hash };
  }

  /** Signs 32 bytes as they are. */
  signDigest(digest: Uint8Array): string {
    if (digest.length !== 32) {
      throw new RangeError(`digest must be exactly 32 bytes: ${digest.length}`);
    }
    const [recovery = 0, ...rs] = secp256k1.sign(digest, this.#key, { prehash: false, format: 'recovered' });
    return `0x${bytesToHex(Uint8Array.of(...rs, 27 + recovery))}`;
  }

  /** By EIP-191. */
  signPersonalMessage(message: Uint8Array): string {
    return eip191Signer.sign(message, this.#key, false);
  }
}
