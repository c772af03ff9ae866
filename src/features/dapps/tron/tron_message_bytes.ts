import { utf8ToBytes } from '@noble/hashes/utils.js';
import { EthRpcError } from '../frame/eth_rpc_error';

/** A message that a page gives as a text or as a list of bytes. */
export function tronMessageBytes(value: unknown): Uint8Array {
  if (typeof value === 'string') {
    return utf8ToBytes(value);
  }
  if (Array.isArray(value) && value.every(isByte)) {
    return Uint8Array.from(value);
  }
  throw EthRpcError.invalidParams('the message must be a string or an array of bytes');
}

function isByte(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) < 256;
}
