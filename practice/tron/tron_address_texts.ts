import { tronAddressBytes, tronAddressOf } from '#/core/address/codecs/tron_address';

/** As the contracts know an account. */
export function evmAddress(address: string): string {
  return `0x${hexAddress(address).slice(2)}`;
}

/** Web apps write it so already. */
export function hexAddress(address: string): string {
  return /^41[\da-f]{40}$/i.test(address) ? address : Buffer.from(tronAddressBytes(address)).toString('hex');
}

export function base58(hexadecimal: string): string {
  return tronAddressOf(Buffer.from(hexadecimal.slice(-40), 'hex'));
}
