import { token } from '#/toolkit/locator';
import type { CloudBackupService } from './cloud_backup_service';

/** In a file of its own: each change of profile asks for the service, and must not load it. */
export const cloudBackupServiceToken = token<CloudBackupService>('CloudBackupService');
