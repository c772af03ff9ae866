import { EthRpcError } from '../frame/eth_rpc_error';

const addressShape = /^0x[0-9a-fA-F]{40}$/;

/** Checksums play no part here. */
export function isAddressShaped(value: unknown): value is string {
  return typeof value === 'string' && addressShape.test(value);
}

/** Pages name the account that is to sign. It has to be the one that they know. */
export function requireAccount(named: unknown, account: string, expected: string): void {
  if (!isAddressShaped(named)) {
    throw EthRpcError.invalidParams(`expected ${expected}`);
  }
  if (named.toLowerCase() !== account) {
    throw EthRpcError.unauthorized();
  }
}
