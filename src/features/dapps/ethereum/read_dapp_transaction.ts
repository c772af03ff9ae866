/*
 * Turns what a page sends as a transaction into checked values, or throws at the first check that
 * fails. Sender and recipient come before amounts, data and chain, which decides the error for a
 * request with several faults. Fields that are not read here are dropped.
 */
import { isValidEvmAddress } from '#/core/address/codecs/is_valid_evm_address';
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import { isJsonObject } from '#/core/utils/json_object';
import { EthRpcError } from '../frame/eth_rpc_error';
import { isHexData } from '../frame/hex_data';
import { parseQuantity } from '../frame/parse_quantity';

const mainnet = 1n;

export interface DappTransaction {
  readonly to: string;
  readonly value: bigint;
  /** In hexadecimal; "0x" for none. */
  readonly data: string;
  /** The least that the page wants to allow. */
  readonly gas: bigint | null;
}

/** A page's transaction. The wallet itself numbers and prices it. Throws an `EthRpcError`. */
export function readDappTransaction(tx: unknown, account: string): DappTransaction {
  if (!isJsonObject(tx)) {
    throw EthRpcError.invalidParams('expected [transaction]');
  }
  const { from, to } = tx;
  // `account` has to come in small letters, as only the page's address is lowered.
  if (typeof from !== 'string' || from.toLowerCase() !== account) {
    throw new EthRpcError(4100, 'The "from" address does not match the connected account.');
  }
  // Missing, null and empty all mean no recipient. Asked before the address check, which would
  // call them invalid instead.
  if ((to ?? '') === '') {
    throw new EthRpcError(4200, 'Contract deployment is not supported.');
  }
  if (typeof to !== 'string' || !isValidEvmAddress(to)) {
    throw EthRpcError.invalidParams('"to" is not a valid address');
  }
  const value = quantityIn(tx.value, 'value') ?? 0n;
  const data = tx.data ?? tx.input ?? '';
  if (data !== '' && !isHexData(data)) {
    throw EthRpcError.invalidParams('"data" is not hex bytes');
  }
  const gas = quantityIn(tx.gas ?? tx.gasLimit, 'gas');
  // A page may leave the chain out. One that can't be parsed gives null, which differs from 1n and
  // is refused too.
  if ((tx.chainId ?? null) !== null && parseQuantity(tx.chainId) !== mainnet) {
    throw EthRpcError.invalidParams('transaction chainId does not match the active chain 0x1');
  }
  return { to: toEip55Address(to), value, data: data || '0x', gas };
}

/**
 * Null only for a value left out: an unreadable one throws, so it can't pass for a missing amount
 * and become 0n.
 */
function quantityIn(value: unknown, name: string): bigint | null {
  if ((value ?? null) === null) {
    return null;
  }
  const quantity = parseQuantity(value);
  if (quantity === null) {
    throw EthRpcError.invalidParams(`"${name}" is not a quantity`);
  }
  return quantity;
}
