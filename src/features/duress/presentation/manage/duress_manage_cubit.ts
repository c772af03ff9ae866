/*
 * Keeps the state behind the duress page and carries out its changes. A load reads the status, the
 * biometric kind and the backup side by side and puts them into one new state. Most changes go
 * through a common runner that marks the work, makes the change, loads again and then clears the
 * mark. News about the backup starts a load too, unless a change is running.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import type { CoinType } from '#/core/coins/coin_type';
import type { BiometricKind } from '#/core/security/biometric_auth';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import type { DecoyBackupGateway } from '../../domain/decoy_backup_gateway';
import { DuressException } from '../../domain/duress_exception';
import type { DuressService } from '../../domain/duress_service';
import { logDuressFailure } from '../../domain/log_duress_failure';
import { duressRead } from '../duress_read';
import { DuressManageState, type DuressManageWork } from './duress_manage_state';

interface DuressManageParts {
  /**
   * Narrowed to the methods used here, so a plain object with these six is enough in tests.
   */
  readonly duress: Pick<
    DuressService,
    'status' | 'turnOff' | 'deleteDecoys' | 'addDecoy' | 'removeDecoy' | 'turnOffBiometrics'
  >;
  readonly biometricKind: () => Promise<BiometricKind>;
  /** Null: the loaded profile has no cloud backup. */
  readonly backupProvider: () => Promise<CloudProvider | null>;
  readonly backup: DecoyBackupGateway | null;
  /** Calls whenever the backup may hold other decoys than before. Null: there is none yet. */
  readonly followBackup: (onNews: () => void) => Cancel | null;
}

/** The decoys of the loaded profile and what can be done with them. One change at a time; others are dropped meanwhile. */
export class DuressManageCubit extends Cubit<DuressManageState> {
  readonly #parts: DuressManageParts;
  /**
   * Number of the newest load, by which an older one finds out that it has been overtaken.
   */
  #lastLoad = 0;
  /**
   * Ends the subscription to backup news. Null until a load has obtained one.
   */
  #stopFollowing: Cancel | null = null;

  constructor(parts: DuressManageParts) {
    super(DuressManageState.initial);
    this.#parts = parts;
  }

  /**
   * Loads may overlap, and the newest wins: if load 1 is still waiting when load 2 starts, load 1
   * later compares 1 with 2 and leaves the state alone. A failure is counted in the state and not
   * thrown, so callers can await this without a catch.
   */
  async load(): Promise<void> {
    const { duress, biometricKind, backupProvider, backup, followBackup } = this.#parts;
    this.#lastLoad += 1;
    const load = this.#lastLoad;
    // A closed cubit has already cancelled its subscription, so a new one made now would not be
    // ended by close.
    if (!this.isClosed) {
      // Subscribes once. If followBackup answers null, the field stays null and the next load asks
      // again.
      this.#stopFollowing ??= followBackup(() => void this.#loadNews());
    }
    try {
      // The status and the biometric kind must both arrive, or the whole load fails. The two
      // backup reads go through duressRead with null as fallback, so a backup out of reach does
      // not hide the decoys.
      const [status, kind, provider, view] = await Promise.all([
        duress.status(),
        biometricKind(),
        duressRead('backup state unreadable', null, backupProvider),
        duressRead('decoy backup unreadable', null, async () => (await backup?.view()) ?? null),
      ]);
      if (load !== this.#lastLoad) {
        return;
      }
      this.#change({
        loading: false,
        status,
        biometricKind: kind,
        backupProvider: provider,
        backup: view,
      });
    } catch (error) {
      logDuressFailure('state unreadable', error);
      // Status and backup are not touched, so what was read earlier stays in view.
      this.#change({ loading: false, failures: this.state.failures + 1 });
    }
  }

  turnOff(): Promise<void> {
    return this.#run('turningOff', () => this.#parts.duress.turnOff());
  }

  deleteDecoys(): Promise<void> {
    return this.#run('deleting', () => this.#parts.duress.deleteDecoys());
  }

  addDecoy(coin: CoinType): Promise<void> {
    return this.#run('addingDecoy', () => this.#parts.duress.addDecoy(coin));
  }

  removeDecoy(walletId: string): Promise<void> {
    return this.#run('removingDecoy', () => this.#parts.duress.removeDecoy(walletId));
  }

  restoreFromBackup(): Promise<void> {
    // Both 0 restored wallets and a missing backup gateway end in the exception, which the runner
    // logs and counts as one failure.
    return this.#run('restoringDecoys', async () => {
      // Somebody asked for wallets: none is a failure.
      if (!(await this.#parts.backup?.restoreMissing())) {
        throw new DuressException();
      }
    });
  }

  setBackupDecoys(isOn: boolean): Promise<void> {
    // Without a backup gateway nothing is switched, and the run ends with a fresh load and no
    // failure.
    return this.#run('switchingBackup', async () => this.#parts.backup?.setSwitchedOn(isOn));
  }

  /**
   * Does not use the runner and sets no work, so the page is not blocked meanwhile. It still gives
   * way to a running change, and it loads again whether or not the call succeeded.
   */
  async turnOffBiometrics(): Promise<void> {
    if (this.state.work !== null) {
      return;
    }
    try {
      await this.#parts.duress.turnOffBiometrics();
    } catch (error) {
      logDuressFailure('biometrics not changed', error);
      this.#change({ failures: this.state.failures + 1 });
    }
    await this.load();
  }

  override close(): void {
    this.#stopFollowing?.();
    super.close();
  }

  /** Who changes something loads all anew afterwards. */
  async #loadNews(): Promise<void> {
    // News during a change can be skipped, because the runner loads after the change anyway.
    if (this.state.work === null) {
      await this.load();
    }
  }

  /**
   * The check and the setting of work have no await between them, so a second call made right
   * after the first already finds work set and returns.
   */
  async #run(work: DuressManageWork, change: () => Promise<void>): Promise<void> {
    if (this.state.work !== null) {
      return;
    }
    this.#change({ work });
    // Kept aside until the end, so that a failed change is reported together with work going back
    // to null.
    let failures = 0;
    try {
      await change();
    } catch (error) {
      logDuressFailure(`${work} did not finish`, error);
      failures = 1;
    }
    await this.load();
    // Reads the count after the load, which may have raised it: starting from 0, a failed change
    // followed by a failed load gives 2.
    this.#change({ work: null, failures: this.state.failures + failures });
  }

  #change(changes: Partial<DuressManageState>): void {
    this.emit(this.state.copyWith(changes));
  }
}

export const duressManageCubitToken = token<DuressManageCubit>('DuressManageCubit');
