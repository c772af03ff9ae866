import { toEip55Address } from './to_eip55_address';

/** Whether it can be paid: the case of its letters must be their checksum, unless all have the same. */
export function isValidEvmAddress(text: string): boolean {
  const address = text.trim();
  const digits = address.slice(2);
  return (
    /^0x[0-9a-fA-F]{40}$/.test(address) &&
    (digits === digits.toLowerCase() ||
      digits === digits.toUpperCase() ||
      address === toEip55Address(address))
  );
}
