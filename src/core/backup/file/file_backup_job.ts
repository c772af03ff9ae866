/*
 * Describes the background jobs that seal, open and inspect a backup file. Each imports its code
 * only when it is loaded; up here the exception class is the only import that isn't just a type.
 */
import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import { FileBackupException } from './file_backup_exception';
import type { FileBackupInfo } from './file_backup_results';
import type { FileBackupOpened, FileBackupOpenRequest } from './open_file_backup';
import type { FileBackupSealRequest } from './seal_file_backup';

const errors = [FileBackupException];

export const sealFileBackupJob: BackgroundJob<FileBackupSealRequest, Uint8Array> = {
  name: 'sealFileBackup',
  load: async () => {
    const { sealFileBackup } = await import('./seal_file_backup');
    // Passes on the request alone, whatever else the caller of the job may hand over.
    return (request) => sealFileBackup(request);
  },
  errors,
};

export const openFileBackupJob: BackgroundJob<FileBackupOpenRequest, FileBackupOpened> = {
  name: 'openFileBackup',
  load: async () => (await import('./open_file_backup')).openFileBackup,
  errors,
};

export const inspectFileBackupJob: BackgroundJob<Uint8Array, FileBackupInfo> = {
  name: 'inspectFileBackup',
  load: async () => (await import('./open_file_backup')).inspectFileBackup,
  errors,
};
