import { isEd25519Point } from '../../crypto/is_ed25519_point';
import { decodeCheckedBase58 } from './decode_base58';

/** The first byte of an address on the main network: of a main one, one with a payment id, and a subaddress. */
const marks = [18, 19, 42];
const keyLength = 32;
const paymentIdLength = 8;

/** Without blanks around it. */
export function isMoneroAddress(address: string): boolean {
  const bytes = decodeCheckedBase58(address);
  const kind = marks.indexOf(bytes?.[0] ?? -1);
  const paymentId = kind === 1 ? paymentIdLength : 0;
  return (
    bytes?.length === 1 + 2 * keyLength + paymentId &&
    kind >= 0 &&
    isEd25519Point(bytes.subarray(1, 1 + keyLength)) &&
    isEd25519Point(bytes.subarray(1 + keyLength, 1 + 2 * keyLength))
  );
}
