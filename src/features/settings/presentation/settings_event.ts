import { Value } from '#/toolkit/value';

/** The screen opens, or comes back from a page that may have changed something. */
export class SettingsLoadRequested extends Value {}

export class SettingsWalletRenamed extends Value<{ name: string }> {}

export class SettingsWalletDeleteRequested extends Value {}

export class SettingsBackupReminderDismissed extends Value {}

export type SettingsEvent =
  | SettingsLoadRequested
  | SettingsWalletRenamed
  | SettingsWalletDeleteRequested
  | SettingsBackupReminderDismissed;
