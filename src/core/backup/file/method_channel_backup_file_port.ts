/*
 * Saves and picks backup files through a platform channel. Both go through #invoke, which calls
 * the device and, if it wants a tap first, asks for one and calls once more. Channel errors leave
 * as BackupFilePortException.
 */
import { backupFileChannel, needsTapCode } from '#/platform/channels/backup_file';
import { ChannelError, type Channels, MissingChannelError } from '#/platform/channels/channels';
import {
  type AskForTap,
  type BackupFilePort,
  BackupFilePortException,
  type PickedBackupFile,
} from './backup_file_port';
import { maxBackupFileBytes } from './file_backup_envelope';

interface MethodChannelBackupFilePortParts {
  readonly channels: Channels;
  readonly askForTap: AskForTap;
}

export class MethodChannelBackupFilePort implements BackupFilePort {
  readonly #parts: MethodChannelBackupFilePortParts;

  constructor(parts: MethodChannelBackupFilePortParts) {
    this.#parts = parts;
  }

  async save(bytes: Uint8Array, name: string): Promise<boolean> {
    // A cancelled dialog arrives as null and so gives false, as does any reply other than true.
    return (await this.#invoke('save', { name, bytes })) === true;
  }

  async pick(): Promise<PickedBackupFile | null> {
    const reply = await this.#invoke('pick', { maxBytes: maxBackupFileBytes });
    if (reply === null || reply === undefined) {
      return null;
    }
    // The reply is untyped, so the cast promises nothing and the bytes are checked at run time.
    const { bytes } = reply as { readonly bytes?: unknown };
    if (!(bytes instanceof Uint8Array)) {
      throw new BackupFilePortException('failed', 'no bytes');
    }
    return { bytes };
  }

  /** Gives null when the user cancels. */
  async #invoke(method: 'save' | 'pick', value: object): Promise<unknown> {
    const call = () => this.#parts.channels.channel(backupFileChannel).invoke(method, value);
    try {
      return await call();
    } catch (error) {
      // Only the code that asks for a tap gets past this; every other error ends the call.
      if (!(error instanceof ChannelError) || error.code !== needsTapCode) {
        throw portException(error);
      }
    }
    if (!(await this.#parts.askForTap(method))) {
      return null;
    }
    // There is no third try: if the device asks for a tap again, that is reported as failed.
    try {
      return await call();
    } catch (error) {
      throw portException(error);
    }
  }
}

function portException(error: unknown): unknown {
  // Tested first, so that a missing handler keeps its own detail text.
  if (error instanceof MissingChannelError) {
    return new BackupFilePortException('failed', 'no handler');
  }
  return error instanceof ChannelError
    ? new BackupFilePortException(error.code === 'too_large' ? 'tooLarge' : 'failed', error.code)
    : error;
}
