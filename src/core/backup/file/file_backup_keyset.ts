import { scrypt } from '@noble/hashes/scrypt.js';
import { AccountKeyset } from '../format/account_keyset';
import { keyLength } from '../format/backup_crypto';
import type { GenerationHeader } from '../format/generation/generation_header';
import { utf8Bytes } from '../format/utf8_bytes';
import type { FileBackupKdf } from './file_backup_kdf';
import { FileBackupPassword } from './file_backup_password';

/** Takes up to a second and 128 MB: only in a worker. */
export function deriveFileBackupKey({ n: N, p, r, salt }: FileBackupKdf, password: string): Uint8Array {
  const secret = utf8Bytes(FileBackupPassword.normalise(password));
  try {
    return scrypt(secret, salt, { N, r, p, dkLen: keyLength });
  } finally {
    secret.fill(0);
  }
}

/** What seals a file in place of an account's keyset. Any password gives one: only the right one opens the data key. */
export function fileBackupKeyset(
  kdf: FileBackupKdf,
  password: string,
  { createdAtMs, keysetId }: Pick<GenerationHeader, 'createdAtMs' | 'keysetId'>,
): AccountKeyset {
  const rootKey = deriveFileBackupKey(kdf, password);
  try {
    return new AccountKeyset({ keysetId, version: 1, createdAtMs, rootKey });
  } finally {
    rootKey.fill(0);
  }
}
