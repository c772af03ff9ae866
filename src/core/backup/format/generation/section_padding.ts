import { CorruptSectionException } from '../backup_exceptions';

const blockLength = 1024;
const prefixLength = 4;
/**
 * Who looks into the cloud's folder needs no password to see the name and the length of each section. This one is as long
 * without any decoy as with those of all chains, or it would tell that there are some.
 */
const fixedLengths: ReadonlyMap<string, number> = new Map([['decoy_seeds', 16 * blockLength]]);

/** Length, content and zeros: how long a sealed section is tells little of what is in it. */
export function padSection(plaintext: Uint8Array, section: string): Uint8Array {
  const step = fixedLengths.get(section) ?? blockLength;
  const padded = new Uint8Array(Math.ceil((plaintext.length + prefixLength) / step) * step);
  new DataView(padded.buffer).setUint32(0, plaintext.length);
  padded.set(plaintext, prefixLength);
  return padded;
}

/** A copy of the content. `section` names what is damaged in the `CorruptSectionException`. */
export function unpadSection(padded: Uint8Array, section: string): Uint8Array {
  if (padded.length < prefixLength || padded.length % blockLength !== 0) {
    throw new CorruptSectionException(section, 'bad padding length');
  }
  const end = prefixLength + new DataView(padded.buffer, padded.byteOffset).getUint32(0);
  if (end > padded.length) {
    throw new CorruptSectionException(section, 'bad padding prefix');
  }
  if (padded.subarray(end).some((byte) => byte !== 0)) {
    throw new CorruptSectionException(section, 'non-zero padding');
  }
  return padded.slice(prefixLength, end);
}
