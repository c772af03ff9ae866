/*
 * Hashes the provider's name and the account id together, so equal ids at two providers get
 * different keys.
 */
import { BackupCrypto } from '../format/backup_crypto';
import { utf8Bytes } from '../format/utf8_bytes';
import type { CloudAccountStatus } from '../transport/cloud_account_status';
import { cloudProviderNames } from '../transport/cloud_provider';

/** Tells one account from another without naming it. */
export function accountKeyFor({ accountId, provider }: CloudAccountStatus): string {
  // Stored keys are compared with new ones, so any change to this text makes the same account look
  // like another.
  const account = `tw-backup/v1/account|${cloudProviderNames[provider]}|${accountId}`;
  return BackupCrypto.sha256Hex(utf8Bytes(account));
}
