import { token } from '#/toolkit/locator';

/** Keeps folders out of the backups that the operating system makes of the device. */
export interface OsBackupExclusion {
  exclude(path: string): Promise<void>;
}

export const osBackupExclusionToken = token<OsBackupExclusion>('OsBackupExclusion');
