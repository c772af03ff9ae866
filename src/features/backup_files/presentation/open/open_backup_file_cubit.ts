/*
 * Carries a backup file through picking, password and opening, and turns failures into states
 * instead of throwing. pick() comes first: it gets a file from the port, has the service inspect
 * it and keeps the bytes. open() then tries a password on those bytes and can be called again
 * after a failure. Each method returns without effect when the state is not in the step it starts
 * from.
 */
import { type BackupFilePort, BackupFilePortException } from '#/core/backup/file/backup_file_port';
import { FileBackupException } from '#/core/backup/file/file_backup_exception';
import type { FileBackupService } from '#/core/backup/file/file_backup_service';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { Cubit } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import { type OpenBackupFileError, OpenBackupFileState } from './open_backup_file_state';

interface OpenBackupFileParts {
  readonly service: Pick<FileBackupService, 'inspect' | 'open'>;
  readonly port: Pick<BackupFilePort, 'pick'>;
}

/** Leads from the choice of a file to what it holds. */
export class OpenBackupFileCubit extends Cubit<OpenBackupFileState> {
  readonly #parts: OpenBackupFileParts;
  /**
   * Set once a file has passed inspection and dropped when it is open, so another password can be
   * tried without picking again.
   */
  #bytes: Uint8Array | null = null;

  constructor(parts: OpenBackupFileParts) {
    super(OpenBackupFileState.initial);
    this.#parts = parts;
  }

  async pick(): Promise<void> {
    if (this.state.step !== 'picking') {
      return;
    }
    const { port, service } = this.#parts;
    try {
      const file = await port.pick();
      if (!file) {
        this.#change({ step: 'cancelled' });
        return;
      }
      const { createdAtMs } = await service.inspect(file.bytes);
      // Must be set before the step changes, since open() does nothing without bytes.
      this.#bytes = file.bytes;
      this.#change({ step: 'password', createdAtMs });
    } catch (error) {
      AppLogger.w(whyRejected(error));
      this.#change({ step: 'rejected', error: errorOf(error) });
    }
  }

  passwordEdited(): void {
    if (this.state.step === 'password') {
      this.#change({ error: null });
    }
  }

  async open(password: string): Promise<void> {
    const bytes = this.#bytes;
    // The change to 'opening' below makes a second call return here while the first still runs.
    if (this.state.step !== 'password' || !bytes || password === '') {
      return;
    }
    this.#change({ step: 'opening', error: null });
    try {
      const contents = await this.#parts.service.open(bytes, password);
      this.#bytes = null;
      this.#change({ step: 'opened', contents });
    } catch (error) {
      // A FileBackupException is an answer about the file or password and goes to the state only;
      // anything else is logged too.
      if (!(error instanceof FileBackupException)) {
        AppLogger.w(`BackupFile: opening the file failed (${errorType(error)}).`);
      }
      this.#change({ step: 'password', error: errorOf(error) });
    }
  }

  /**
   * Fields left out keep their value: createdAtMs from pick() lasts through every retry, and an
   * old error stays until it is set to null.
   */
  #change(changes: Partial<OpenBackupFileState>): void {
    this.emit(this.state.copyWith(changes));
  }
}

function errorOf(error: unknown): OpenBackupFileError {
  if (error instanceof FileBackupException) {
    return error.kind;
  }
  // No backup is that large.
  return error instanceof BackupFilePortException && error.kind === 'tooLarge' ? 'notABackup' : 'failed';
}

/**
 * Names just the kind or type of the error, so its message stays out of the log.
 */
function whyRejected(error: unknown): string {
  if (error instanceof BackupFilePortException) {
    return `BackupFile: the chosen file could not be read (${error.kind}).`;
  }
  return error instanceof FileBackupException
    ? `BackupFile: the chosen file is not one to open (${error.kind}).`
    : `BackupFile: checking the chosen file failed (${errorType(error)}).`;
}

export const openBackupFileCubitToken = token<OpenBackupFileCubit, BackupFilePort>('OpenBackupFileCubit');
