import { hexToBytes } from '@noble/hashes/utils.js';

/** What a contract's functions without arguments are called with. */
export const erc20NameCallData = '0x06fdde03';
export const erc20SymbolCallData = '0x95d89b41';
export const erc20DecimalsCallData = '0x313ce567';

// Addresses come as "0x" and 40 digits, in any letter case.

export function erc20BalanceOfCallData(owner: string): string {
  return `0x70a08231${addressWord(owner)}`;
}

export function erc20TransferCallData(amount: bigint, recipient: string): string {
  return `0xa9059cbb${addressWord(recipient)}${amountWord(amount)}`;
}

export function erc20ApproveCallData(amount: bigint, spender: string): string {
  return `0x095ea7b3${addressWord(spender)}${amountWord(amount)}`;
}

export function erc20AllowanceCallData(owner: string, spender: string): string {
  return `0xdd62ed3e${addressWord(owner)}${addressWord(spender)}`;
}

/** Throws for anything but pairs of hexadecimal digits, with or without "0x" before them. */
export function callDataBytes(callData: string): Uint8Array {
  return hexToBytes(callData.replace(/^0x/, ''));
}

function addressWord(address: string): string {
  return address.replace(/^0x/, '').toLowerCase().padStart(64, '0');
}

function amountWord(amount: bigint): string {
  return amount.toString(16).padStart(64, '0');
}
