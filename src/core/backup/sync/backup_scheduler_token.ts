import { token } from '#/toolkit/locator';
import type { BackupScheduler } from './backup_scheduler';

/** In a file of its own, for those who only tell it of changes when it is there. */
export const backupSchedulerToken = token<BackupScheduler>('BackupScheduler');
