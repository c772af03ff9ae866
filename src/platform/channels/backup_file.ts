import type { ChannelMethods } from './channel_methods';

export const backupFileChannel = 'doz.iredarezavovi.ziv/backup_file';

/** The code of a dialog that the browser opens only within seconds of a tap. */
export const needsTapCode = 'needs_tap';

/** Answered in the page, which alone can open the browser's dialogs. */
export function backupFile(saveWithoutDialog: (value: unknown) => Promise<unknown>): ChannelMethods {
  const dialogs = () => import('./backup_file_dialogs');
  return {
    save: async (value) => (await dialogs()).saveBackupFile(value, saveWithoutDialog),
    pick: async (value) => (await dialogs()).pickBackupFile(value),
  };
}
