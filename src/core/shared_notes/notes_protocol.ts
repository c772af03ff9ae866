import { hmac } from '@noble/hashes/hmac.js';
import { base64, hex } from '@scure/base';
import { openAesGcm, sealAesGcm } from '../crypto/aes_gcm';
import { hkdfSha256 } from '../crypto/hkdf_sha256';
import { secureRandom } from '../crypto/secure_random';
import { sha256 } from '../crypto/sha256';
import type { SharedNoteRow } from '../database/shared_notes_data_source';
import { JsonRecord } from '../utils/json_record';
import { parseJson } from '../utils/parse_json';
import { cutText } from './cut_text';
import { isSyncableTxHash } from './is_syncable_tx_hash';
import { isWipedKey, NotesKeys } from './notes_keys';
import { longestAuthor } from './sanitize_author';

/** In UTF-16 code units. */
const longestNote = 200;

/** A record is filled up to one of two sizes, so that the server doesn't learn how long a note is. */
const recordSizes = { usual: 1024, large: 2016 } as const;

const nonceLength = 12;
const tagLength = 16;
const longestBlob = 2048;
const associatedData = new Uint8Array();

/**
 * How notes are written for the others who hold the wallet. Devices with other versions of the app read and write the
 * same, so none of this ever changes.
 */
export const NotesProtocol = {
  /** Null for a text that is no view key. */
  async deriveKeys(secretViewKey: string): Promise<NotesKeys | null> {
    const digits = secretViewKey.trim().toLowerCase();
    if (!/^[0-9a-f]{64}$/.test(digits)) {
      return null;
    }
    const secret = hex.decode(digits);
    const derive = (label: string) =>
      hkdfSha256({ secret, salt: utf8('quill-ledger-sync-v2'), info: utf8(label), length: 32 });
    const [encKey, bucketId, writeToken] = await Promise.all([
      derive('tw/notes/enc/v1'),
      derive('tw/notes/bucket/v1'),
      derive('tw/notes/auth/v1'),
    ]);
    return new NotesKeys(encKey, hex.encode(bucketId), hex.encode(writeToken));
  },

  /** The same for every edit of a note by one device, so that the newest takes the place of the others. */
  recordIdFor(encKey: Uint8Array, txHash: string, deviceId: string): string {
    refuseWiped(encKey);
    return hex.encode(hmac(sha256, encKey, utf8(`${txHash}|${deviceId}`)));
  },

  async encodeNoteRecord(encKey: Uint8Array, record: SharedNoteRow): Promise<string> {
    refuseWiped(encKey);
    const nonce = secureRandom(nonceLength);
    const sealed = await sealAesGcm(paddedRecord(record), { key: encKey, nonce, associatedData });
    return base64.encode(Uint8Array.of(...nonce, ...sealed));
  },

  /** Null for whatever doesn't open or isn't a note: one bad record must not hide the others. */
  async decodeNoteRecord(encKey: Uint8Array, blob: string): Promise<SharedNoteRow | null> {
    try {
      const bytes = base64.decode(blob);
      if (bytes.length <= nonceLength + tagLength || bytes.length > longestBlob) {
        return null;
      }
      const nonce = bytes.subarray(0, nonceLength);
      const padded = await openAesGcm(bytes.subarray(nonceLength), { key: encKey, nonce, associatedData });
      const text = new TextDecoder('utf-8', { fatal: true }).decode(withoutPadding(padded));
      return noteOf(new JsonRecord(parseJson(text)));
    } catch {
      return null;
    }
  },
} as const;

const utf8 = (text: string) => new TextEncoder().encode(text);

function refuseWiped(encKey: Uint8Array): void {
  if (isWipedKey(encKey)) {
    throw new Error('Notes key wiped; refusing to seal with it.');
  }
}

function paddedRecord({ txHash, author, deviceId, note, updatedAt, deleted }: SharedNoteRow): Uint8Array {
  const record = utf8(
    JSON.stringify({
      txHash: txHash.toLowerCase(),
      author: cutText(author, longestAuthor),
      deviceId: deviceId.toLowerCase(),
      note: deleted ? '' : cutText(note, longestNote),
      updatedAt,
      deleted,
    }),
  );
  const padded = new Uint8Array(record.length <= recordSizes.usual ? recordSizes.usual : recordSizes.large);
  padded.set(record);
  return padded;
}

function withoutPadding(padded: Uint8Array): Uint8Array {
  return padded.subarray(0, padded.findLastIndex((byte) => byte !== 0) + 1);
}

/** Null for a record of another kind, which a later version may write, and for one that breaks a rule. */
function noteOf(record: JsonRecord): SharedNoteRow | null {
  const note = {
    txHash: record.text('txHash'),
    author: record.text('author'),
    deviceId: record.text('deviceId'),
    note: record.text('note'),
    updatedAt: record.integer('updatedAt'),
    deleted: record.flag('deleted'),
  };
  const isValid =
    record.textOrNull('kind') === null &&
    isSyncableTxHash(note.txHash) &&
    /^[0-9a-f]{16}$/.test(note.deviceId) &&
    note.author.length <= longestAuthor &&
    note.note.length <= (note.deleted ? 0 : longestNote) &&
    note.updatedAt > 0;
  return isValid ? note : null;
}
