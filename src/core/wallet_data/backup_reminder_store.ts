import { SnoozeStore } from './snooze_store';

/** For the reminder among the settings to back up a seed. */
export class BackupReminderStore extends SnoozeStore {
  protected readonly keyPrefix = 'backup_reminder_snoozed_until_';
}
