/*
 * Carries what the person asks for and what the backup service reports to the settings bloc. The
 * requests come from the page, while the two observed events are added by the bloc's own
 * subscriptions, so both kinds pass through the same handlers.
 */
import type { CloudBackupActivity } from '#/core/backup/sync/cloud_backup_activity';
import { Value } from '#/toolkit/value';

export class CloudBackupLoadRequested extends Value {}

export class CloudBackupToggled extends Value<{ enabled: boolean }> {}

export class CloudBackupBackUpNowRequested extends Value {}

export class CloudBackupCheckRequested extends Value {}

/**
 * Removes nothing yet: the fingerprint is kept as pending until a proof succeeds.
 */
export class CloudBackupRemoveWalletRequested extends Value<{ fingerprint: string }> {}

export class CloudBackupAddBackRequested extends Value<{ walletId: string }> {}

export class CloudBackupRestoreWalletRequested extends Value<{ fingerprint: string }> {}

export class CloudBackupEraseRequested extends Value {}

/**
 * The bloc adds this itself when an action needs a proof and biometrics are available.
 */
export class CloudBackupReauthWithBiometrics extends Value {}

export class CloudBackupReauthWithPin extends Value<{ pin: string }> {
  static override readonly secretFields = ['pin'];
}

export class CloudBackupReauthCancelled extends Value {}

export class CloudBackupNoticeShown extends Value {}

/** A sync has ended, whoever began it. */
export class CloudBackupSyncObserved extends Value {}

/** Null: the backup has come to rest. */
export class CloudBackupActivityObserved extends Value<{ activity: CloudBackupActivity | null }> {}

/**
 * A new event needs a place here and a handler registered in the bloc's constructor.
 */
export type CloudBackupSettingsEvent =
  | CloudBackupLoadRequested
  | CloudBackupToggled
  | CloudBackupBackUpNowRequested
  | CloudBackupCheckRequested
  | CloudBackupRemoveWalletRequested
  | CloudBackupAddBackRequested
  | CloudBackupRestoreWalletRequested
  | CloudBackupEraseRequested
  | CloudBackupReauthWithBiometrics
  | CloudBackupReauthWithPin
  | CloudBackupReauthCancelled
  | CloudBackupNoticeShown
  | CloudBackupSyncObserved
  | CloudBackupActivityObserved;
