/*
 * Turns a sealed generation and its key parameters into the bytes of a file, and back. `decode`
 * checks size, JSON, magic, version, key parameters, digest and generation in this order, and the
 * first check that fails decides the kind of `FileBackupException`. The digest is made without a
 * key, so damage is found before a password is needed.
 */
import { FormatException } from '#/toolkit/format_exception';
import type { JsonObject } from '../../utils/json_object';
import { BackupCrypto } from '../format/backup_crypto';
import { BackupFormatException, UnsupportedGenerationException } from '../format/backup_exceptions';
import { SealedGeneration } from '../format/generation/sealed_generation';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import { decodeJsonBytes } from '../format/json/decode_json_bytes';
import { isJsonMap } from '../format/json/is_json_map';
import { isJsonInteger } from '../format/json/json_numbers';
import { FileBackupException } from './file_backup_exception';
import { FileBackupKdf } from './file_backup_kdf';

const magic = 'tw-backup-file';
const formatVersion = 1;
/** Of each file that was written here. */
const beginning = '{"check":"';

/** The largest file that is opened: 32 MiB. */
export const maxBackupFileBytes = 33_554_432;

/** A backup file, still sealed. */
export class FileBackupEnvelope {
  constructor(
    readonly kdf: FileBackupKdf,
    readonly generation: SealedGeneration,
  ) {}

  async encode(): Promise<Uint8Array> {
    const body = { generation: this.generation.toJson(), kdf: FileBackupKdf.toJson(this.kdf) };
    // Canonical JSON sorts its keys, which puts `check` first whatever the order here. `beginning`
    // relies on that, so a new key that sorts before `check` would break it.
    return canonicalJsonBytes({ magic, v: formatVersion, check: await digestOf(body), ...body });
  }

  /** Throws a `FileBackupException` for anything but a sound file that this version can read. */
  static async decode(bytes: Uint8Array): Promise<FileBackupEnvelope> {
    // Comes before parsing, so that a huge file costs no further memory. Exactly 33,554,432 bytes
    // still pass.
    if (bytes.length > maxBackupFileBytes) {
      throw new FileBackupException('notABackup', `too large (${bytes.length} B)`);
    }
    const file = jsonIn(bytes);
    if (!isJsonMap(file) || file.magic !== magic) {
      throw new FileBackupException('notABackup', 'no magic');
    }
    // Has to come before the other fields are read: a later format may arrange them differently,
    // and should be reported as `needsNewerApp`, not as `damaged`.
    checkVersion(file.v);
    const kdf = FileBackupKdf.fromJson(file.kdf);
    const { check, generation } = file;
    if (!isJsonMap(generation) || typeof check !== 'string') {
      throw new FileBackupException('damaged', 'body missing');
    }
    // Hashes `file.kdf` as it was read, not the parsed `kdf`, so that fields unknown to this
    // version count too.
    if ((await digestOf({ generation, kdf: file.kdf })) !== check) {
      // Told apart from a wrong password, which nobody should go on guessing then.
      throw new FileBackupException('damaged', 'check digest differs');
    }
    return new FileBackupEnvelope(kdf, generationIn(generation));
  }
}

function jsonIn(bytes: Uint8Array): unknown {
  try {
    return decodeJsonBytes(bytes);
  } catch (error) {
    if (!(error instanceof FormatException)) {
      throw error;
    }
    // One that was copied in part is told apart from a photo: its owner has to look for a whole copy.
    const isPart = new TextDecoder().decode(bytes.subarray(0, beginning.length)) === beginning;
    // An empty file, or one cut off within the ten characters of `beginning`, counts as
    // `notABackup`.
    throw new FileBackupException(isPart ? 'damaged' : 'notABackup', 'not JSON');
  }
}

function checkVersion(version: unknown): void {
  if (!isJsonInteger(version)) {
    throw new FileBackupException('damaged', 'version missing');
  }
  if (version !== formatVersion) {
    // With format 1, a file that says 2 needs a newer app, while 0 or less counts as damage.
    const kind = version > formatVersion ? 'needsNewerApp' : 'damaged';
    throw new FileBackupException(kind, `file format v${version}`);
  }
}

function generationIn(json: JsonObject): SealedGeneration {
  try {
    return SealedGeneration.fromJson(json);
  } catch (error) {
    if (error instanceof UnsupportedGenerationException) {
      throw new FileBackupException('needsNewerApp', error.message);
    }
    if (error instanceof BackupFormatException) {
      throw new FileBackupException('damaged', error.message);
    }
    // Errors of other kinds pass through unchanged, so that a bug in the program isn't reported as
    // a damaged file.
    throw error instanceof RangeError ? new FileBackupException('damaged', 'malformed generation') : error;
  }
}

/**
 * Used for writing and for checking. The canonical form makes the digest independent of the order
 * in which the keys were built or parsed.
 */
function digestOf(body: { readonly generation: unknown; readonly kdf: unknown }): Promise<string> {
  return BackupCrypto.largeSha256Hex(canonicalJsonBytes(body));
}
