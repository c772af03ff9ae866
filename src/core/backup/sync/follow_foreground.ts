import type { AppLifecycle } from '#/platform/lifecycle/app_lifecycle';
import type { BackupScheduler } from './backup_scheduler';

/** Lets the backup look for news while the app is in front, from now on. */
export function followForeground(
  lifecycle: AppLifecycle,
  scheduler: Pick<BackupScheduler, 'onBackground' | 'onForeground'>,
): void {
  lifecycle.observe((state) => {
    if (state === 'resumed') {
      scheduler.onForeground();
    } else if (state !== 'inactive') {
      scheduler.onBackground();
    }
  });
  if (lifecycle.state === 'resumed' || lifecycle.state === 'inactive') {
    scheduler.onForeground();
  }
}
