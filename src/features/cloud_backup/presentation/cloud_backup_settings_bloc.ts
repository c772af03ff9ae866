/*
 * Keeps the state of the cloud backup settings and turns events into calls of the backup service.
 * Work begun here goes through one path: it marks the state as working, runs the call, reads
 * status and, where needed, account and wallets again, then returns to ready with an error or a
 * notice. Removing a wallet and erasing the backup first wait for a proof by biometrics or PIN.
 * Activity the engine reports while no call from here is running is mirrored as work of others. A
 * counter of own calls keeps the two apart, so calls that set off engine activity have to be
 * wrapped in it.
 */
import { refuseUnavailable } from '#/core/backup/sync/account_errors';
import type { RestoreToDeviceOutcome } from '#/core/backup/sync/account_outcomes';
import type { CloudBackupActivityKind } from '#/core/backup/sync/cloud_backup_activity';
import type { CloudBackupService } from '#/core/backup/sync/cloud_backup_service';
import { type SyncOutcome, SyncUpToDate } from '#/core/backup/sync/sync_outcome';
import type { BackupGenerationStore } from '#/core/backup/transport/backup_generation_store';
import { CloudStoreException } from '#/core/backup/transport/cloud_store_exception';
import type { Failure } from '#/core/error/failures';
import { orUnexpected } from '#/core/error/or_unexpected';
import { valueOr } from '#/core/error/result';
import type { NetworkInfo } from '#/core/network/network_info';
import { PinCooldown } from '#/core/security/pin_cooldown';
import type { CheckSeedReauthOptions } from '#/core/seed_access/check_seed_reauth_options';
import type { ReauthenticateForSeed } from '#/core/seed_access/reauthenticate_for_seed';
import { ViewSeedParams } from '#/core/seed_access/view_seed_params';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { withTimeLimit } from '#/toolkit/timers';
import type { InterruptedRestore } from '../domain/interrupted_restore';
import { type CloudBackupSettingsError, errorFor } from './cloud_backup_settings_error';
import {
  CloudBackupActivityObserved,
  CloudBackupAddBackRequested,
  CloudBackupBackUpNowRequested,
  CloudBackupCheckRequested,
  CloudBackupEraseRequested,
  CloudBackupLoadRequested,
  CloudBackupNoticeShown,
  CloudBackupReauthCancelled,
  CloudBackupReauthWithBiometrics,
  CloudBackupReauthWithPin,
  CloudBackupRemoveWalletRequested,
  CloudBackupRestoreWalletRequested,
  type CloudBackupSettingsEvent,
  CloudBackupSyncObserved,
  CloudBackupToggled,
} from './cloud_backup_settings_event';
import {
  type CloudBackupPendingAction,
  CloudBackupSettingsState,
  type CloudBackupWork,
} from './cloud_backup_settings_state';
import { type Ending, endingOf, endingOfRestore } from './work_ending';

export interface CloudBackupSettingsParts {
  readonly service: Pick<
    CloudBackupService,
    | 'activity'
    | 'activityChanges'
    | 'addBackToBackup'
    | 'disable'
    | 'enable'
    | 'eraseRemote'
    | 'outcomes'
    | 'removeSeedPermanently'
    | 'status'
    | 'verify'
  >;
  readonly scheduler: { requestNow(): Promise<SyncOutcome> };
  readonly store: Pick<BackupGenerationStore, 'accountStatus' | 'provider'>;
  readonly checkOptions: Pick<CheckSeedReauthOptions, 'call'>;
  readonly reauthenticate: Pick<ReauthenticateForSeed, 'call'>;
  /** Null where no single wallet can be brought back. */
  readonly restoreToThisDevice: ((fingerprint: string) => Promise<RestoreToDeviceOutcome>) | null;
  readonly interruptedRestore: () => Promise<InterruptedRestore | null>;
  readonly network: Pick<NetworkInfo, 'isConnected'>;
}

type Emit = Emitter<CloudBackupSettingsState>;

/**
 * The template for both uses: as it stands it asks which proofs are possible, and a copy with
 * either the PIN or the biometric flag set is the proof itself.
 */
const params = new ViewSeedParams({ walletId: 'primary', pin: null, biometric: false });
/** An account that takes longer to answer is shown when it does. */
const patienceMs = 500;

/**
 * Spread into the state wherever work ends or gives way, so that no progress or mirrored flag is
 * left behind from the work before.
 */
const idle = { work: null, workMirrored: false, progressDone: null, progressTotal: null } as const;
const nothingPending = { pending: null, pendingFingerprint: null } as const;
/**
 * Applied once the backup is known to be off. The loaded flag goes back to false as well, which
 * makes the next successful enabling read the list afresh.
 */
const noWallets = { remoteWallets: [], remoteWalletsLoaded: false, remoteWalletsError: null } as const;

/** The user was asked before these. Others may have begun something since the question came up: then it is done next. */
const confirmedWork: ReadonlySet<CloudBackupWork> = new Set([
  'addingBack',
  'erasing',
  'removing',
  'restoring',
]);

/**
 * Typed over all activity kinds, so a new kind doesn't compile until it has a work here. Disabling
 * has no kind that leads to it and is shown only when begun here.
 */
const workOf: Readonly<Record<CloudBackupActivityKind, CloudBackupWork>> = {
  enabling: 'enabling',
  syncing: 'backingUp',
  verifying: 'checking',
  removing: 'removing',
  readmitting: 'addingBack',
  restoring: 'restoring',
  erasing: 'erasing',
};

/** Switches the cloud backup, and shows what it holds and does, also where others began it. */
export class CloudBackupSettingsBloc extends Bloc<CloudBackupSettingsEvent, CloudBackupSettingsState> {
  readonly #parts: CloudBackupSettingsParts;
  readonly #subscriptions: readonly Cancel[];
  /** Calls of the engine that were begun here and go on. */
  #ownCalls = 0;
  /** Grows with each proof, so that a late answer to one that was given up counts for nothing. */
  #proofs = 0;
  /**
   * True while the end of mirrored work is being read, so that further reports of rest don't start
   * the same reads again.
   */
  #endsMirroring = false;

  constructor(parts: CloudBackupSettingsParts) {
    super(
      CloudBackupSettingsState.initial.copyWith({
        canRestoreToThisDevice: parts.restoreToThisDevice !== null,
      }),
    );
    this.#parts = parts;
    this.on(CloudBackupLoadRequested, (_, emit) => this.#load(emit));
    this.on(CloudBackupToggled, ({ enabled }, emit) => (enabled ? this.#enable(emit) : this.#disable(emit)));
    this.on(CloudBackupBackUpNowRequested, (_, emit) => this.#backUpNow(emit));
    this.on(CloudBackupCheckRequested, (_, emit) => this.#check(emit));
    this.on(CloudBackupAddBackRequested, ({ walletId }, emit) => this.#addBack(walletId, emit));
    this.on(CloudBackupRestoreWalletRequested, ({ fingerprint }, emit) => this.#restore(fingerprint, emit));
    this.on(CloudBackupRemoveWalletRequested, ({ fingerprint }, emit) =>
      this.#askFor('removeWallet', fingerprint, emit),
    );
    this.on(CloudBackupEraseRequested, (_, emit) => this.#askFor('eraseBackup', null, emit));
    this.on(CloudBackupReauthWithBiometrics, (_, emit) =>
      this.#reauthenticate(params.copyWith({ biometric: true }), emit, () => ({ biometricFailed: true })),
    );
    this.on(CloudBackupReauthWithPin, ({ pin }, emit) =>
      this.#reauthenticate(params.copyWith({ pin }), emit, (failure) => ({
        error: 'wrongPin',
        pinCooldown: PinCooldown.after(failure),
      })),
    );
    this.on(CloudBackupReauthCancelled, (_, emit) => this.#cancelReauth(emit));
    this.on(CloudBackupNoticeShown, (_, emit) => emit(this.state.copyWith({ notice: null })));
    // Work begun here and the end of mirrored work both read the status themselves, so an outcome
    // that arrives during them needs no extra read.
    this.on(CloudBackupSyncObserved, async (_, emit) => {
      if (!this.state.isBusy) {
        await this.#refreshStatus(emit);
      }
    });
    this.on(CloudBackupActivityObserved, async ({ activity }, emit) => {
      if (activity) {
        this.#mirror(emit);
      } else {
        await this.#endMirroring(emit);
      }
    });
    // The service's reports become events instead of changing the state directly, so they run
    // through handlers that have an emitter of their own.
    this.#subscriptions = [
      parts.service.outcomes.listen(() => this.add(new CloudBackupSyncObserved())),
      parts.service.activityChanges.listen((activity) =>
        this.add(new CloudBackupActivityObserved({ activity })),
      ),
    ];
  }

  override close(): void {
    for (const cancel of this.#subscriptions) {
      cancel();
    }
    super.close();
  }

  async #load(emit: Emit): Promise<void> {
    const biometricAvailable = valueOr(
      await orUnexpected(() => this.#parts.checkOptions.call(params)),
      false,
    );
    // Has to be known before a removal or erasure is asked for, since it decides between the
    // biometric prompt and the PIN. A failed check counts as not available.
    emit(this.state.copyWith({ biometricChecked: true, biometricAvailable }));
    // Started without waiting, so that account and status are read side by side. An account that
    // answers after 300 ms is there when the page turns ready; with one that takes 2 s the page
    // turns ready after about 500 ms and the label follows.
    const account = this.#readAccount(emit);
    const error = await this.#refreshStatus(emit);
    await withTimeLimit(account, patienceMs, () => {});
    const { status } = this.state;
    // The waits above leave time for other events. If work or a proof has begun meanwhile, its
    // status must not be overwritten with ready.
    if (status === 'loading' || status === 'ready') {
      emit(this.state.copyWith({ status: 'ready', error, remoteWalletsLoaded: false }));
      this.#mirror(emit);
    }
    // While work of others is mirrored the wallets aren't read here, because the end of mirroring
    // reads them.
    if (this.state.backup.enabled && !this.state.workMirrored) {
      await this.#readWallets(emit);
      // Activity was ignored during the read, which counts as an own call. What others began in
      // that time is picked up now.
      this.#mirror(emit);
    }
    // Keeps this handler, and with it its emitter, going until a slow account has answered.
    await account;
  }

  #enable(emit: Emit): Promise<void> {
    return this.#work('enabling', emit, async () => {
      const { outcome } = await this.#parts.service.enable((progressDone, progressTotal) =>
        emit(this.state.copyWith({ progressDone, progressTotal })),
      );
      return endingOf(outcome, 'enabled');
    });
  }

  #disable(emit: Emit): Promise<void> {
    return this.#work('disabling', emit, async () => {
      await this.#parts.service.disable();
      return { notice: 'disabled' };
    });
  }

  async #backUpNow(emit: Emit): Promise<void> {
    if (this.state.backup.enabled) {
      await this.#work('backingUp', emit, async () => {
        const outcome = await this.#parts.scheduler.requestNow();
        return endingOf(outcome, outcome instanceof SyncUpToDate ? 'upToDate' : 'backedUp');
      });
    }
  }

  async #check(emit: Emit): Promise<void> {
    if (this.state.backup.enabled) {
      await this.#work('checking', emit, async () => {
        await this.#readWallets(emit);
        // A failed read has already put its error next to the wallets, so the work ends with
        // neither a notice nor a second error.
        return this.state.remoteWalletsError ? {} : { notice: 'checked' };
      });
    }
  }

  async #addBack(walletId: string, emit: Emit): Promise<void> {
    if (this.state.backup.enabled) {
      await this.#work('addingBack', emit, async () => {
        const { outcome } = await this.#parts.service.addBackToBackup(walletId);
        // The wallets are read again even if the outcome carries an error, so the list shows what
        // the backup holds now.
        return { ...endingOf(outcome, 'walletAddedBack'), changesWallets: true };
      });
    }
  }

  async #restore(fingerprint: string, emit: Emit): Promise<void> {
    const { restoreToThisDevice } = this.#parts;
    if (restoreToThisDevice && this.state.backup.enabled) {
      await this.#work('restoring', emit, async () => {
        try {
          return endingOfRestore(await restoreToThisDevice(fingerprint));
        } catch (error) {
          // The list on show named a wallet the cloud no longer has. Marking the wallets as
          // changed makes the list be read again along with the error.
          if (error instanceof CloudStoreException && error.kind === 'notFound') {
            return { error: 'walletGone', changesWallets: true };
          }
          throw error;
        }
      });
    }
  }

  #askFor(pending: CloudBackupPendingAction, pendingFingerprint: string | null, emit: Emit): void {
    const { backup, biometricAvailable, status, workMirrored } = this.state;
    // A question may come up over work of others, but not over work begun here, during loading or
    // with the backup off.
    if (!(status === 'ready' || workMirrored) || !backup.enabled) {
      return;
    }
    const asked = { pending, pendingFingerprint, error: null, biometricFailed: false };
    // The pending action has to be in the state before the biometric event is handled, since a
    // proof without one is dropped. Clearing the work fields lets the question take the place of
    // mirrored progress.
    emit(this.state.copyWith({ ...idle, ...asked, status: 'ready' }));
    if (biometricAvailable) {
      this.add(new CloudBackupReauthWithBiometrics());
    } else {
      emit(this.state.copyWith({ status: 'reauth' }));
    }
  }

  async #reauthenticate(
    proof: ViewSeedParams,
    emit: Emit,
    refusal: (failure: Failure) => Partial<CloudBackupSettingsState>,
  ): Promise<void> {
    const { isBusy, pending, workMirrored } = this.state;
    // Mirroring may have set the status to working after the question was asked, and the proof
    // must still get through. A second proof during a running one is dropped, as authenticating
    // counts as busy and isn't mirrored.
    if (!pending || (isBusy && !workMirrored)) {
      return;
    }
    this.#proofs += 1;
    const attempt = this.#proofs;
    emit(this.state.copyWith({ ...idle, status: 'authenticating', error: null }));
    const result = await orUnexpected(() => this.#parts.reauthenticate.call(proof));
    // If attempt 1 is cancelled, the counter goes to 2, and a late success of attempt 1 no longer
    // matches and starts nothing.
    if (emit.isDone || attempt !== this.#proofs) {
      return;
    }
    if (result.ok) {
      await this.#runPending(emit);
    } else {
      // The pending action stays, so the person can try again. Failed biometrics lead to the PIN,
      // and a wrong PIN brings its cooldown along.
      emit(this.state.copyWith({ status: 'reauth', ...refusal(result.failure) }));
    }
  }

  #cancelReauth(emit: Emit): void {
    if (this.state.pending) {
      this.#proofs += 1;
      emit(this.state.copyWith({ status: 'ready', ...nothingPending, biometricFailed: false, error: null }));
    }
  }

  #runPending(emit: Emit): Promise<void> {
    const { service } = this.#parts;
    // Taken out before the next emit clears it. The fingerprint alone chooses the work: null
    // erases the whole backup, a value removes that wallet, so a removal must never be asked for
    // without one.
    const { pendingFingerprint } = this.state;
    // What was proved counts for this one action.
    emit(this.state.copyWith({ status: 'ready', ...nothingPending, biometricFailed: false }));
    // The status had to be ready by now: authenticating counts as busy, and the work would have
    // been dropped.
    return pendingFingerprint === null
      ? this.#work('erasing', emit, async () => {
          await service.eraseRemote();
          return { notice: 'erased' };
        })
      : this.#work('removing', emit, async () => {
          await service.removeSeedPermanently(pendingFingerprint);
          return { notice: 'walletRemoved', changesWallets: true };
        });
  }

  /** One piece of work at a time; a second one is dropped. However it ends, the page is ready again. */
  async #work(work: CloudBackupWork, emit: Emit, run: () => Promise<Ending>): Promise<void> {
    const { isBusy, workMirrored } = this.state;
    // While a backup of others is mirrored, a restore still goes through, but enabling is dropped.
    // During work begun here both are dropped.
    if (isBusy && !(workMirrored && confirmedWork.has(work))) {
      return;
    }
    // Emitted before the first wait, so an event that comes right after already finds the state
    // busy.
    emit(this.state.copyWith({ ...idle, status: 'working', work, error: null }));
    const ending = await this.#own(run).catch((error: unknown): Ending => {
      AppLogger.w(`CloudBackupSettings: ${work} failed (${errorType(error)}).`);
      return { error: errorFor(error) };
    });
    const statusError = await this.#refreshStatus(emit);
    const { accountLinked, backup, remoteWalletsLoaded } = this.state;
    if (!accountLinked && !ending.error) {
      // It has just answered, whether for the first time or again.
      await this.#readAccount(emit);
    }
    // After enabling, the list isn't loaded yet and is read here. After a plain backup with a
    // loaded list it stays as it is, and with the backup off there is nothing to read.
    if (backup.enabled && (ending.changesWallets || !remoteWalletsLoaded)) {
      await this.#readWallets(emit);
    }
    // The error of the work itself goes before one from reading the status, which shows only if
    // the work had none.
    const error = (await this.#explain(ending.error ?? null)) ?? statusError;
    emit(this.state.copyWith({ ...idle, status: 'ready', error, notice: ending.notice }));
    this.#mirror(emit);
  }

  /** What the engine does because of it isn't taken for the work of others. */
  async #own<T>(call: () => Promise<T>): Promise<T> {
    // A count and not a flag, since calls nest: a check raises it to 1 and its reading of the
    // wallets to 2. When the inner call ends it is back at 1, and the check still counts as own.
    this.#ownCalls += 1;
    try {
      return await call();
    } finally {
      this.#ownCalls -= 1;
    }
  }

  /** Shows what others have the engine do. */
  #mirror(emit: Emit): void {
    const { activity } = this.#parts.service;
    const { status, workMirrored } = this.state;
    // A question or a running proof isn't covered by mirrored work. Already mirrored work may be
    // updated, so progress moves on: 2 of 5 is shown as such, while an unknown total clears both
    // numbers.
    if (activity && this.#ownCalls === 0 && (status === 'ready' || workMirrored)) {
      emit(
        this.state.copyWith({
          status: 'working',
          work: workOf[activity.kind],
          workMirrored: true,
          progressDone: activity.total === null ? null : activity.done,
          progressTotal: activity.total,
          error: null,
        }),
      );
    }
  }

  async #endMirroring(emit: Emit): Promise<void> {
    // Nothing to end if no work is mirrored, if the engine has gone on to something else by the
    // time this event is handled, or if the end is already being read.
    if (!this.state.workMirrored || this.#parts.service.activity || this.#endsMirroring) {
      return;
    }
    // What is read now lets the engine tell of its end again.
    this.#endsMirroring = true;
    const error = await this.#refreshStatus(emit);
    if (this.state.backup.enabled) {
      await this.#readWallets(emit);
    }
    this.#endsMirroring = false;
    // A question or confirmed work may have taken over during the reads and cleared the mirrored
    // flag. Its status is then left alone.
    if (this.state.workMirrored) {
      emit(this.state.copyWith({ ...idle, status: 'ready', error }));
      this.#mirror(emit);
    }
  }

  /** Gives what went wrong, if anything: the page then shows what it knew before. */
  async #refreshStatus(emit: Emit): Promise<CloudBackupSettingsError | null> {
    const { interruptedRestore, service, store } = this.#parts;
    const [backup, restore] = await Promise.all([
      orNull('the status', () => service.status()),
      orNull('the interrupted restore', interruptedRestore),
    ]);
    // Read after the wait, so that changes other handlers made meanwhile aren't undone. A status
    // that couldn't be read is null and keeps the earlier backup and wallets; only a definite off
    // empties the list.
    const { state } = this;
    emit(
      state.copyWith({
        backup: backup ?? state.backup,
        provider: backup?.provider ?? state.provider ?? store.provider,
        interruptedRestore: restore,
        ...(backup?.enabled === false && noWallets),
      }),
    );
    return backup ? null : 'generic';
  }

  async #readAccount(emit: Emit): Promise<void> {
    try {
      const { accountId, accountLabel, provider, status } = await this.#parts.store.accountStatus();
      const supported = status !== 'unsupported';
      emit(this.state.copyWith({ provider, supported, accountLinked: accountId !== null, accountLabel }));
    } catch (error) {
      // A failed answer tells only whether the cloud is supported at all. The account known before
      // stays, and other kinds of failure, such as being offline, leave the settings usable.
      if (error instanceof CloudStoreException) {
        emit(this.state.copyWith({ supported: error.kind !== 'unsupported' }));
      } else {
        AppLogger.w(`CloudBackupSettings: account probe failed (${errorType(error)}).`);
      }
    }
  }

  async #readWallets(emit: Emit): Promise<void> {
    try {
      // Counted as an own call, or the check this sets off would be mirrored as work of others.
      const { ok, wallets } = await this.#own(() => this.#parts.service.verify());
      if (!ok) {
        // If this throws, the catch below gives the more exact reason and keeps the old list. If
        // it returns, the wallets that were read are shown with a generic error.
        refuseUnavailable(await this.#parts.store.accountStatus());
      }
      emit(
        this.state.copyWith({
          remoteWallets: wallets,
          remoteWalletsLoaded: true,
          remoteWalletsError: ok ? null : 'generic',
        }),
      );
    } catch (error) {
      const remoteWalletsError = await this.#explain(errorFor(error));
      emit(this.state.copyWith({ remoteWalletsLoaded: true, remoteWalletsError }));
    }
  }

  /** "You're offline" is only for those who are. */
  async #explain(error: CloudBackupSettingsError | null): Promise<CloudBackupSettingsError | null> {
    // Throttling also arrives here as offline. With a connection it becomes unreachable; if the
    // connection can't be read, the answer is null and offline stays.
    const isConnected =
      error === 'offline' && (await orNull('the connection', () => this.#parts.network.isConnected()));
    return isConnected ? 'unreachable' : error;
  }
}

/**
 * The read is called inside the try, so one that throws before giving a promise ends as null too.
 * Only the type of the error is logged.
 */
async function orNull<T>(what: string, read: () => Promise<T>): Promise<T | null> {
  try {
    return await read();
  } catch (error) {
    AppLogger.w(`CloudBackupSettings: ${what} can't be read (${errorType(error)}).`);
    return null;
  }
}

export const cloudBackupSettingsBlocToken = token<CloudBackupSettingsBloc>('CloudBackupSettingsBloc');
