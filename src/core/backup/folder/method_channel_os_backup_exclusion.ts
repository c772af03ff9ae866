/*
 * Asks the platform over a channel to leave a path out of the device's own backups; a missing
 * channel counts as success.
 */
import { type Channels, MissingChannelError } from '#/platform/channels/channels';
import type { OsBackupExclusion } from './os_backup_exclusion';

export class MethodChannelOsBackupExclusion implements OsBackupExclusion {
  readonly #channels: Channels;

  constructor(channels: Channels) {
    this.#channels = channels;
  }

  async exclude(path: string): Promise<void> {
    try {
      await this.#channels.channel('doz.iredarezavovi.ziv/os_backup').invoke('exclude', { path });
    } catch (error) {
      // Other failures reach the caller, who would otherwise take the path for excluded.
      if (!(error instanceof MissingChannelError)) {
        throw error;
      }
      // Only devices that back up the app's folders answer.
    }
  }
}
