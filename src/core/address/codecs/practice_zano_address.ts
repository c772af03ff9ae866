import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { base58xmr } from '@scure/base';
import { keccak256 } from '../../crypto/keccak256';
import { decodeBase58 } from './decode_base58';

const prefix = 'Zx';
const integratedPrefix = 'iZ';
const keyLength = 32;
const paymentIdLength = 8;
const checksumLength = 4;

interface PracticeAddress {
  readonly spendKey: Uint8Array;
  /** The wallet's own address, which owns its coins. */
  readonly address: string;
  /** Hexadecimal; empty when the address has none. */
  readonly paymentId: string;
}

/** Names the owner of practice coins. An address of the real chain has another checksum and is refused. */
export function practiceAddressOf(spendKey: Uint8Array, viewKey: Uint8Array): string {
  return encode(prefix, new Uint8Array([...spendKey, ...viewKey]));
}

/** An address of the same wallet that carries a payment id of 16 hexadecimal digits. */
export function integratedPracticeAddress(address: string, paymentId: string): string {
  const keys = base58xmr.decode(address.slice(prefix.length)).subarray(0, 2 * keyLength);
  return encode(integratedPrefix, new Uint8Array([...keys, ...hexToBytes(paymentId)]));
}

/** Null for anything but an address of the practice ledger. */
export function readPracticeAddress(text: string): PracticeAddress | null {
  const isIntegrated = text.startsWith(integratedPrefix);
  const start = isIntegrated ? integratedPrefix : prefix;
  const length = 2 * keyLength + (isIntegrated ? paymentIdLength : 0);
  const bytes = decodeBase58(text.slice(start.length));
  if (bytes?.length !== length + checksumLength) {
    return null;
  }
  const content = bytes.subarray(0, length);
  const spendKey = content.subarray(0, keyLength);
  return encode(start, content) === text
    ? {
        spendKey,
        address: practiceAddressOf(spendKey, content.subarray(keyLength, 2 * keyLength)),
        paymentId: bytesToHex(content.subarray(2 * keyLength)),
      }
    : null;
}

/** The key that signs for the owner of the address; null for anything but an address of the practice ledger. */
export function spendKeyIn(address: string): Uint8Array | null {
  return readPracticeAddress(address)?.spendKey ?? null;
}

function encode(start: string, content: Uint8Array): string {
  const checksum = keccak256(new Uint8Array([...new TextEncoder().encode('practice'), ...content]));
  return start + base58xmr.encode(new Uint8Array([...content, ...checksum.subarray(0, checksumLength)]));
}
