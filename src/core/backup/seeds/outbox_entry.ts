/*
 * Seals one phrase into the JSON content of an outbox file, and reads it back in two steps.
 * `parseOutboxEntry` checks the form without a key, so a caller can learn the keyset id before it
 * has to find the keyset; `openOutboxEntry` then unwraps the entry's key and decrypts. The header
 * is bound to the ciphertext as additional data, and the entry id to the wrapped key as its
 * context. The keyset stays the caller's: neither sealing nor opening destroys it.
 */
import { base64 } from '@scure/base';
import { FormatException } from '#/toolkit/format_exception';
import type { SecureRandom } from '../../crypto/secure_random';
import type { JsonObject } from '../../utils/json_object';
import type { AccountKeyset } from '../format/account_keyset';
import { BackupCrypto, keyLength, nonceLength } from '../format/backup_crypto';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import { decodeJsonBytes } from '../format/json/decode_json_bytes';
import { isJsonMap } from '../format/json/is_json_map';
import { isSafeJsonInteger } from '../format/json/json_numbers';

const kind = 'tw-backup-outbox-entry';
const v = 1;

/** What stands in the clear. It is sealed together with the phrase, so none of it can be changed. */
interface OutboxHeader {
  readonly kind: string;
  readonly v: number;
  /** Of the keyset that opens it. */
  readonly keysetId: string;
  readonly entryId: string;
  readonly capturedAtMs: number;
}

/** One sealed phrase as it lies on the disk. */
export interface OutboxEntry {
  readonly header: OutboxHeader;
  /** The key of this entry alone. */
  readonly wrappedKey: Uint8Array;
  readonly nonce: Uint8Array;
  readonly ct: Uint8Array;
}

interface Sealing {
  readonly keyset: AccountKeyset;
  readonly entryId: string;
  readonly capturedAtMs: number;
  readonly random: SecureRandom;
}

/** Gives the content of the file. */
export async function sealOutboxEntry(payload: JsonObject, sealing: Sealing): Promise<Uint8Array> {
  const { capturedAtMs, entryId, keyset, random } = sealing;
  const header = { kind, v, keysetId: keyset.keysetId, entryId, capturedAtMs };
  // A fresh key for each entry; the keyset merely wraps it.
  const key = random(keyLength);
  const plaintext = canonicalJsonBytes(payload);
  try {
    const wrappedKey = await keyset.wrapDataKey(key, contextOf(header), random);
    const nonce = random(nonceLength);
    // The header goes in as canonical JSON, so that opening can rebuild the same bytes from the
    // parsed fields. A header field added here has to be added in `parseOutboxEntry` too, or no
    // new entry will open.
    const ct = await BackupCrypto.seal(plaintext, { key, nonce, aad: canonicalJsonBytes(header) });
    return canonicalJsonBytes({
      ...header,
      wrappedKey: base64.encode(wrappedKey),
      nonce: base64.encode(nonce),
      ct: base64.encode(ct),
    });
  } finally {
    // Runs on failure as well, so neither the bare key nor the phrase's bytes outlast the call.
    key.fill(0);
    plaintext.fill(0);
  }
}

/** Reads the file without any key. Throws a `FormatException` that says what is wrong with it. */
export function parseOutboxEntry(bytes: Uint8Array, expectedId: string): OutboxEntry {
  const json = jsonIn(bytes);
  if (!isJsonMap(json)) {
    throw new FormatException('not an object');
  }
  if (json.kind !== kind) {
    throw new FormatException('wrong kind');
  }
  if (json.v !== v) {
    // Checked before the other fields, so an entry of another version is reported as such and not
    // as one with missing fields.
    throw new FormatException(`unsupported version ${json.v}`);
  }
  const keysetId = textIn(json, 'keysetId');
  const entryId = textIn(json, 'entryId');
  const sealed = {
    wrappedKey: bytesIn(json, 'wrappedKey'),
    nonce: bytesIn(json, 'nonce'),
    ct: bytesIn(json, 'ct'),
  };
  const { capturedAtMs } = json;
  if (!isSafeJsonInteger(capturedAtMs)) {
    throw new FormatException('capturedAtMs missing');
  }
  // A file that was renamed or copied over another is turned down here, before any key is used.
  if (entryId !== expectedId) {
    throw new FormatException('entryId does not match file name');
  }
  if (sealed.nonce.length !== nonceLength) {
    throw new FormatException('nonce has wrong length');
  }
  // Builds the header from the five checked fields alone. Unknown fields in the file are dropped
  // and don't reach the additional data.
  return { header: { kind, v, keysetId, entryId, capturedAtMs }, ...sealed };
}

/** Throws a `BackupCryptoException` when anything differs from what was sealed. */
export async function openOutboxEntry(entry: OutboxEntry, keyset: AccountKeyset): Promise<JsonObject> {
  const { ct, header, nonce, wrappedKey } = entry;
  const key = await keyset.unwrapDataKey(wrappedKey, contextOf(header));
  try {
    const plaintext = await BackupCrypto.open(ct, { key, nonce, aad: canonicalJsonBytes(header) });
    try {
      const json = decodeJsonBytes(plaintext);
      if (!isJsonMap(json)) {
        throw new FormatException('payload not an object');
      }
      // The `finally` blocks wipe the plaintext bytes first and then the key; the parsed object is
      // the caller's.
      return json;
    } finally {
      plaintext.fill(0);
    }
  } finally {
    key.fill(0);
  }
}

/** Binds the key to the entry. */
function contextOf({ entryId }: OutboxHeader): string {
  // Entry `e1` gives `outbox/e1`. Sealing and opening both use it, so a wrapped key moved to
  // another entry doesn't unwrap.
  return `outbox/${entryId}`;
}

function jsonIn(bytes: Uint8Array): unknown {
  try {
    return decodeJsonBytes(bytes);
  } catch (error) {
    // Puts "not JSON" before the reason; errors of another type pass through unchanged.
    throw error instanceof FormatException ? new FormatException(`not JSON: ${error.message}`) : error;
  }
}

function textIn(json: JsonObject, name: string): string {
  const text = json[name];
  if (typeof text !== 'string') {
    throw new FormatException(`${name} missing`);
  }
  return text;
}

function bytesIn(json: JsonObject, name: string): Uint8Array {
  const text = textIn(json, name);
  try {
    return base64.decode(text);
  } catch {
    throw new FormatException(`${name} is not base64`);
  }
}
