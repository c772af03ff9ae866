import { token } from '#/toolkit/locator';
import { AppException } from '../../error/exceptions';

export type BackupFilePortError = 'failed' | 'tooLarge';

/** The device could not save or open the file. */
export class BackupFilePortException extends AppException {
  constructor(
    readonly kind: BackupFilePortError,
    /** For the log. */
    readonly detail: string,
  ) {
    super(`BackupFilePortException(${kind}: ${detail})`);
  }
}

export interface PickedBackupFile {
  readonly bytes: Uint8Array;
}

/** Lets the user choose where a backup file goes, and which one to open. */
export interface BackupFilePort {
  /** True once the file is written. False: the user cancelled. */
  save(bytes: Uint8Array, name: string): Promise<boolean>;
  /** Null: the user cancelled. */
  pick(): Promise<PickedBackupFile | null>;
}

/**
 * The device opens its dialogs only shortly after a tap, and what came before took longer: asks for one. Resolves at once
 * with the tap, or with false when the user doesn't want to go on.
 */
export type AskForTap = (method: 'save' | 'pick') => Promise<boolean>;

export const backupFilePortToken = token<BackupFilePort, AskForTap>('BackupFilePort');
