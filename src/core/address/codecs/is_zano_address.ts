import { zanoAddressPattern } from '../../coins/zano_address';
import { decodeCheckedBase58 } from './decode_base58';

/** Whether it is an address of the chain, of a wallet or a service, without blanks around it. */
export function isZanoAddress(address: string): boolean {
  return zanoAddressPattern.test(address) && decodeCheckedBase58(address) !== null;
}
