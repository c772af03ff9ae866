/*
 * Leads the user from proving who they are to a backup file that the system has saved. `start`
 * opens the reauth step, a passed check opens the password step, and `save` has the service make
 * the file and then hands it to the port. Failures while making or saving the file lead back to
 * the password step, so another try needs no new PIN. The finished file and a partial result stay
 * in private fields, out of the emitted state, while the step in the state guards the calls that
 * start work.
 */
import { type BackupFilePort, BackupFilePortException } from '#/core/backup/file/backup_file_port';
import { FileBackupPassword } from '#/core/backup/file/file_backup_password';
import {
  FileBackupExported,
  type FileBackupExportResult,
  FileBackupIncomplete,
  FileBackupNothingToBackUp,
} from '#/core/backup/file/file_backup_results';
import type { FileBackupService } from '#/core/backup/file/file_backup_service';
import { orUnexpected } from '#/core/error/or_unexpected';
import { valueOr } from '#/core/error/result';
import { PinCooldown } from '#/core/security/pin_cooldown';
import type { CheckSeedReauthOptions } from '#/core/seed_access/check_seed_reauth_options';
import type { ReauthenticateForSeed } from '#/core/seed_access/reauthenticate_for_seed';
import { ViewSeedParams } from '#/core/seed_access/view_seed_params';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { Cubit } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import { type CreateBackupFileError, CreateBackupFileState } from './create_backup_file_state';

interface CreateBackupFileParts {
  readonly service: Pick<FileBackupService, 'export' | 'markSaved'>;
  readonly port: Pick<BackupFilePort, 'save'>;
  readonly checkOptions: Pick<CheckSeedReauthOptions, 'call'>;
  readonly reauthenticate: Pick<ReauthenticateForSeed, 'call'>;
}

/**
 * Each check works on a copy with a PIN or biometrics added, so the PIN never stays in this shared
 * value.
 */
const params = new ViewSeedParams({ walletId: 'primary', pin: null, biometric: false });

/** Leads from the PIN to a saved backup file. Passwords never lie in the state. */
export class CreateBackupFileCubit extends Cubit<CreateBackupFileState> {
  readonly #parts: CreateBackupFileParts;
  /** Made, and not saved yet. */
  #export: FileBackupExported | null = null;
  #incomplete: FileBackupIncomplete | null = null;

  constructor(parts: CreateBackupFileParts) {
    super(CreateBackupFileState.initial);
    this.#parts = parts;
  }

  /**
   * The step stays 'checking' until the answer is in, and until then both ways to reauthenticate
   * are ignored. A failed lookup counts as no biometrics, which leaves the PIN.
   */
  async start(): Promise<void> {
    const answer = await orUnexpected(() => this.#parts.checkOptions.call(params));
    this.#change({ step: 'reauth', biometricChecked: true, biometricAvailable: valueOr(answer, false) });
  }

  reauthWithPin(pin: string): Promise<void> {
    return this.#reauthenticate(params.copyWith({ pin }));
  }

  reauthWithBiometrics(): Promise<void> {
    return this.#reauthenticate(params.copyWith({ biometric: true }));
  }

  /**
   * A finished file belongs to the password it was made with, so each edit drops it and the next
   * save makes a new one.
   */
  passwordEdited(): void {
    this.#export = null;
    if (this.state.step === 'password') {
      this.#change({ error: null });
    }
  }

  async save(password: string, confirmation: string): Promise<void> {
    if (this.state.step !== 'password') {
      return;
    }
    const error = problemWith(password, confirmation);
    if (error) {
      this.#change({ error });
    } else if (this.#export) {
      // Reached when an earlier save was cancelled or failed and nothing was edited since: the
      // same bytes are offered again, and no wallet is read anew.
      await this.#offer(this.#export);
    } else {
      await this.#settle(() => this.#parts.service.export(password));
    }
  }

  /**
   * Takes the partial result out of its field before waiting, so a second call finds nothing to go
   * on with.
   */
  async backUpTheOthers(): Promise<void> {
    const incomplete = this.#incomplete;
    if (this.state.step === 'unreadable' && incomplete) {
      this.#incomplete = null;
      await this.#settle(() => incomplete.proceed());
    }
  }

  /**
   * Returns to the password step with no file held, so the next save starts a full export and may
   * ask about unreadable wallets again.
   */
  dropUnreadable(): void {
    this.#incomplete = null;
    this.#change({ step: 'password', unreadable: [], readable: 0 });
  }

  override close(): void {
    // Both hold all phrases, or lead to them.
    this.#export = null;
    this.#incomplete = null;
    super.close();
  }

  async #reauthenticate(params: ViewSeedParams): Promise<void> {
    // A second tap during a running check, or a late call after the step has moved on, does
    // nothing.
    if (this.state.step !== 'reauth' || this.state.authenticating) {
      return;
    }
    this.#change({ authenticating: true, error: null });
    const answer = await orUnexpected(() => this.#parts.reauthenticate.call(params));
    if (answer.ok) {
      this.#change({ step: 'password', authenticating: false });
    } else if (params.biometric) {
      // Sets a flag instead of an error, so a failed fingerprint isn't shown as a wrong PIN.
      this.#change({ authenticating: false, biometricFailed: true });
    } else {
      const pinCooldown = PinCooldown.after(answer.failure);
      this.#change({ authenticating: false, error: 'wrongPin', pinCooldown });
    }
  }

  /**
   * Serves both the first export and the one without the unreadable wallets, since both give the
   * same kinds of result. The second may therefore come back incomplete too, and the user is then
   * asked once more.
   */
  async #settle(makeFile: () => Promise<FileBackupExportResult>): Promise<void> {
    this.#change({ step: 'working', error: null });
    let result: FileBackupExportResult;
    try {
      result = await makeFile();
    } catch (error) {
      AppLogger.w(`BackupFile: making the file failed (${errorType(error)}).`);
      this.#refuse('failed');
      return;
    }
    // Who has left, or whose app has locked, is asked nothing.
    if (this.isClosed) {
      // `close` has already emptied the fields, and storing the result now would keep the phrases
      // in memory.
      return;
    }
    if (result instanceof FileBackupExported) {
      // Kept before it is offered, so that a cancelled or failed save can offer it again.
      this.#export = result;
      await this.#offer(result);
    } else if (result instanceof FileBackupIncomplete) {
      this.#incomplete = result;
      // Only the names go into the state. The result itself stays in the field, because it can
      // lead to the phrases.
      const unreadable = result.unreadable.map(({ displayName }) => displayName);
      this.#change({ step: 'unreadable', unreadable, readable: result.readable });
    } else {
      this.#refuse(result instanceof FileBackupNothingToBackUp ? 'nothingToBackUp' : 'failed');
    }
  }

  async #offer({ bytes, fileName, receipt }: FileBackupExported): Promise<void> {
    this.#change({ step: 'saving', error: null });
    let isSaved: boolean;
    try {
      isSaved = await this.#parts.port.save(bytes, fileName);
    } catch (error) {
      // For other errors only the type is logged, so their messages stay out of the log.
      const detail = error instanceof BackupFilePortException ? error.detail : errorType(error);
      AppLogger.w(`BackupFile: the system could not save the file (${detail}).`);
      this.#refuse('saveFailed');
      return;
    }
    // False means that nothing was saved, yet nothing went wrong: the password step returns
    // without an error, and the file is kept for another try.
    if (!isSaved) {
      this.#change({ step: 'password' });
      return;
    }
    // Dropped as soon as the file is saved, before the wallets are marked, so a failure there
    // can't lead to the file being offered again.
    this.#export = null;
    AppLogger.i(`BackupFile: saved (${receipt.walletIds.length} wallet(s)).`);
    try {
      await this.#parts.service.markSaved(receipt);
    } catch (error) {
      // The file is safe all the same; the app will remind of a backup once more.
      AppLogger.w(`BackupFile: the wallets were not marked as backed up (${errorType(error)}).`);
    }
    this.#change({ step: 'saved', fileName });
  }

  #refuse(error: CreateBackupFileError): void {
    this.#change({ step: 'password', error });
  }

  /**
   * Fields left out keep their values, so an old error goes away only where a call passes `error:
   * null` or a new one.
   */
  #change(changes: Partial<CreateBackupFileState>): void {
    this.emit(this.state.copyWith(changes));
  }
}

/**
 * Length comes before equality: a password that is too short and also differs from its
 * confirmation is reported as 'passwordTooShort', not as a mismatch.
 */
function problemWith(password: string, confirmation: string): CreateBackupFileError | null {
  const problem = FileBackupPassword.check(password);
  if (problem) {
    return problem === 'tooShort' ? 'passwordTooShort' : 'passwordTooLong';
  }
  return FileBackupPassword.same(password, confirmation) ? null : 'passwordMismatch';
}

export const createBackupFileCubitToken = token<CreateBackupFileCubit, BackupFilePort>(
  'CreateBackupFileCubit',
);
