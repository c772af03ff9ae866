import { token } from '#/toolkit/locator';
import type { FileBackupService } from './file_backup_service';

/** In a file of its own: each change of profile asks for the service, and must not load it. */
export const fileBackupServiceToken = token<FileBackupService>('FileBackupService');
