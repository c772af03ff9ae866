/*
 * Builds TRC-20 call data by turning Tron addresses into the form the ERC-20 helpers take and
 * stripping the prefix from their result.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { tronAddressBytes } from '../../address/codecs/tron_address';
import {
  erc20AllowanceCallData,
  erc20ApproveCallData,
  erc20BalanceOfCallData,
  erc20TransferCallData,
} from '../accounts/erc20_call_data';

// Tron's contracts are Ethereum's, but the API wants their call data without "0x".

export function trc20BalanceOfData(owner: string): string {
  return bare(erc20BalanceOfCallData(abiAddressOf(owner)));
}

export function trc20TransferData(recipient: string, amount: bigint): string {
  // The ERC-20 helper takes the amount first, the reverse of the order here. The same holds for
  // approve.
  return bare(erc20TransferCallData(amount, abiAddressOf(recipient)));
}

export function trc20ApproveData(spender: string, amount: bigint): string {
  return bare(erc20ApproveCallData(amount, abiAddressOf(spender)));
}

export function trc20AllowanceData(owner: string, spender: string): string {
  return bare(erc20AllowanceCallData(abiAddressOf(owner), abiAddressOf(spender)));
}

export function bare(hexadecimal: string): string {
  // Just a leading prefix goes, so text without one comes back unchanged: "0x70a0" and "70a0" both
  // give "70a0".
  return hexadecimal.replace(/^0x/, '');
}

function abiAddressOf(address: string): string {
  // A Tron address is 21 bytes, a network prefix and then the 20 bytes that the ABI knows.
  // Dropping the first leaves 40 hexadecimal digits.
  return `0x${bytesToHex(tronAddressBytes(address).subarray(1))}`;
}
