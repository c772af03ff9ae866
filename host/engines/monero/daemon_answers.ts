import { messageOf, numberMember, textMember } from './storage_message';

export const okMember = textMember('status', Buffer.from('OK'));

/** To a wallet that has all blocks. */
export const nothingNew = messageOf([okMember, numberMember('start_height', 0)]);

/** When just these transactions wait for a block. It is JSON with bytes in its text. */
export function poolOf(hashes: readonly Uint8Array[]): Uint8Array {
  const escaped = [...Buffer.concat(hashes)].flatMap((byte) => {
    const isPlain = byte >= 0x20 && byte !== 0x22 && byte !== 0x2f && byte !== 0x5c;
    return isPlain ? [byte] : [...Buffer.from(`\\u00${byte.toString(16).padStart(2, '0')}`)];
  });
  const members =
    hashes.length > 0 ? [Buffer.from('"tx_hashes":"'), Buffer.from(escaped), Buffer.from('",')] : [];
  return Buffer.concat([Buffer.from('{'), ...members, Buffer.from('"status":"OK"}')]);
}
