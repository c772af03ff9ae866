/*
 * Accepts each valid letter case and answers with the EIP-55 one.
 */
import { isValidEvmAddress } from '../codecs/is_valid_evm_address';
import { toEip55Address } from '../codecs/to_eip55_address';

export function canonical(text: string): string | null {
  return isValidEvmAddress(text) ? toEip55Address(text) : null;
}
