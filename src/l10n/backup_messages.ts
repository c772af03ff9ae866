import { plural } from './plural';

export const BackupMessages = {
  backupCloudTitle: (provider: string) => `${provider} Backup`,
  backupFromProvider: (provider: string) => `from ${provider}`,
  backupOpenCreated: (date: string) => `Created ${date}`,
  backupToProvider: (provider: string) => `to ${provider}`,
  backupUnreadableTitle: (count: number) =>
    plural(count, {
      one: "This wallet can't be backed up right now",
      other: "These wallets can't be backed up right now",
    }),
} as const;
