import { isBackupThere } from './core/backup/is_backup_there';
import { sl } from './toolkit/locator';

/** Lets the backup go on from where the last run of the app has left it. */
export default async function startCloudBackup(): Promise<void> {
  if (!(await isBackupThere())) {
    return;
  }
  const [{ initPageServices }, { startBackups }] = await Promise.all([
    import('./page_services'),
    import('./core/backup/start_backups'),
  ]);
  sl.registerOnce(initPageServices);
  await startBackups();
}
