import { FormatException } from '#/toolkit/format_exception';

/** A number as nodes write it: "0x1f". Throws for anything else; the "0x" may be missing. */
export function hexToBigInt(text: unknown): bigint {
  const digits = typeof text === 'string' ? text.replace(/^0x/, '') : '';
  if (!/^[0-9a-f]+$/i.test(digits)) {
    throw new FormatException('not a hexadecimal number');
  }
  return BigInt(`0x${digits}`);
}

export function hexToInt(text: unknown): number {
  return Number(hexToBigInt(text));
}

export function bigIntToHex(value: bigint): string {
  return `0x${value.toString(16)}`;
}
