/*
 * Gives the message for each settings error, filling in the provider's name where the text has a
 * place for it. A table maps the error to a function and `errorText` calls it, so callers needn't
 * know which messages take a name.
 */
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import type { CloudBackupSettingsError } from './cloud_backup_settings_error';

/**
 * The `Record` type covers the whole union, so a newly added error won't compile until it has a
 * text here. Messages that take the provider are passed as they are, and plain strings are wrapped
 * in a function that ignores it.
 */
const texts: Readonly<Record<CloudBackupSettingsError, (provider: string) => string>> = {
  wrongPin: () => CloudBackupMessages.errors.wrongPin,
  offline: () => CloudBackupMessages.errors.offline,
  unreachable: CloudBackupMessages.cloudBackupErrorUnreachable,
  noAccount: CloudBackupMessages.cloudBackupErrorNoAccount,
  restricted: CloudBackupMessages.cloudBackupErrorRestricted,
  wrongPassword: () => CloudBackupMessages.errors.wrongPassword,
  // Two sentences joined by a space: what is wrong, then the advice to free some space.
  quota: (provider) =>
    `${CloudBackupMessages.cloudBackupErrorQuota(provider)} ${CloudBackupMessages.freeSpace}`,
  authRevoked: CloudBackupMessages.cloudBackupErrorAuthRevoked,
  accountChanged: CloudBackupMessages.cloudBackupErrorAccountChanged,
  remoteDeleted: CloudBackupMessages.cloudBackupErrorRemoteDeleted,
  diskFull: () => CloudBackupMessages.errors.diskFull,
  needsNewerApp: () => CloudBackupMessages.errors.needsNewerApp,
  // Reuses the general text for an unavailable backup instead of one from `errors`.
  unsupported: () => CloudBackupMessages.unavailable,
  notConfigured: CloudBackupMessages.cloudBackupNotConfigured,
  cancelled: () => CloudBackupMessages.errors.cancelled,
  engineBusy: () => CloudBackupMessages.errors.engineBusy,
  restoreFailed: () => CloudBackupMessages.errors.restoreFailed,
  walletGone: () => CloudBackupMessages.errors.walletGone,
  generic: () => CloudBackupMessages.errors.generic,
};

/** What is known, and what can be done. */
export function errorText(error: CloudBackupSettingsError, provider: string): string {
  return texts[error](provider);
}
