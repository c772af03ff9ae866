import { hexToBytes } from '@noble/hashes/utils.js';
import { FormatException } from '#/toolkit/format_exception';

/** When a block was mined, in seconds since 1970, from its header in hexadecimal. */
export function blockTimeOfHeader(header: string): number {
  const bytes = hexToBytes(header);
  if (bytes.length !== 80) {
    throw new FormatException(`a block header is 80 bytes, not ${bytes.length}`);
  }
  return new DataView(bytes.buffer, bytes.byteOffset).getUint32(68, true);
}
