import { base58 } from '@scure/base';

const shape = /^[1-9A-HJ-NP-Za-km-z]{32,44}$/;

/** Whether the trimmed text is the base58 form of 32 bytes. */
export function isValidSolanaAddress(text: string): boolean {
  const address = text.trim();
  return shape.test(address) && base58.decode(address).length === 32;
}
