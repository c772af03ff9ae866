import { StorageMessages } from '#/l10n/storage_messages';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import { SecureStorageUnavailableException } from '../error/exceptions';

const sentences = new Map<string, string>([
  ['ENOSPC', StorageMessages.diskFull],
  ['EDQUOT', StorageMessages.diskFull],
  ['EACCES', StorageMessages.noAccess],
  ['EPERM', StorageMessages.noAccess],
  ['EROFS', StorageMessages.noAccess],
  ['OutOfReach', StorageMessages.outOfReach],
  ['KeyringUnavailable', StorageMessages.keyringLocked],
  ['KeyMissing', StorageMessages.keyMissing],
  ['Damaged', StorageMessages.secretsDamaged],
  ['TakenOver', StorageMessages.takenOver],
]);

/** Why the device gives or takes no secrets now, and what the user can do. Null: the error tells of something else. */
export function secretsTrouble(error: unknown): string | null {
  const cause = error instanceof SecureStorageUnavailableException ? error.cause : error;
  return cause instanceof SecretStoreError
    ? (sentences.get(cause.code) ?? StorageMessages.secretsOutOfReach)
    : null;
}
