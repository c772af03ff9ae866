/*
 * Leads a restore through its statuses: planning, review, a PIN where the app has none, restoring,
 * then done or failed. Apart from the first start, handlers look at the status and drop events
 * that don't fit it. The plan is kept in a private field from planning until the run, and one stop
 * flag is shared by the stop event, closing and the run. Errors thrown while planning or running
 * are turned into a failure in the state.
 */
import { Validators } from '#/core/address/validators';
import type { RestorePlan } from '#/core/backup/restore/restore_plan';
import {
  CloudRestoreProgress,
  type CloudRestoreReport,
  type RestoreSource,
} from '#/core/backup/restore/restore_source';
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { CoinType } from '#/core/coins/coin_type';
import type { NetworkInfo } from '#/core/network/network_info';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import {
  CloudRestoreConfirmed,
  type CloudRestoreEvent,
  CloudRestorePinCancelled,
  CloudRestorePinSubmitted,
  CloudRestoreRetryRequested,
  CloudRestoreStarted,
  CloudRestoreStopRequested,
} from './cloud_restore_event';
import { type CloudRestoreFailure, restoreFailureOf } from './cloud_restore_failure';
import { CloudRestoreItem, CloudRestoreState, extrasOf } from './cloud_restore_state';
import { orUnreachable } from './or_unreachable';

/** Brings the decoy wallets of a backup back, and answers how many have come. */
interface DecoyRestore {
  restoreFrom(plan: RestorePlan): Promise<number>;
}

export interface CloudRestoreParts {
  readonly source: RestoreSource;
  /** Whether the app has a PIN already. */
  readonly hasPin: () => Promise<boolean>;
  /** Null for a file. */
  readonly provider: CloudProvider | null;
  /**
   * Null: no decoys are looked for, and their count is 0.
   */
  readonly decoys: DecoyRestore | null;
  readonly network: Pick<NetworkInfo, 'isConnected'>;
}

type Emit = Emitter<CloudRestoreState>;

/** Brings all wallets and data of a backup to this device: what is there, a PIN, the work, and how it went. */
export class CloudRestoreBloc extends Bloc<CloudRestoreEvent, CloudRestoreState> {
  readonly #parts: CloudRestoreParts;
  /** It holds the phrases, which stay out of the state. */
  #plan: RestorePlan | null = null;
  /**
   * The run reads it through shouldStop. A stop request or closing sets it, and a new start or run
   * clears it.
   */
  #isStopped = false;

  constructor(parts: CloudRestoreParts) {
    super(CloudRestoreState.initial(parts.provider));
    this.#parts = parts;
    this.on(CloudRestoreStarted, (_, emit) => this.#start(emit));
    // A second start during planning or restoring would clear the stop flag and work beside the
    // first.
    this.on(CloudRestoreRetryRequested, async (_, emit) => {
      if (this.state.status !== 'planning' && this.state.status !== 'restoring') {
        await this.#start(emit);
      }
    });
    this.on(CloudRestoreConfirmed, async (_, emit) => {
      // The run sets 'restoring' before its first wait, so a second confirmation right after the
      // first is dropped here.
      if (this.state.status !== 'review') {
        return;
      }
      if (this.state.needsPin) {
        emit(this.state.copyWith({ status: 'pin', pinError: null }));
      } else {
        await this.#run(null, emit);
      }
    });
    this.on(CloudRestorePinSubmitted, ({ pin, confirmation }, emit) =>
      this.#submitPin(pin, confirmation, emit),
    );
    // The plan is kept, so the review can be confirmed again without reading the backup anew.
    this.on(CloudRestorePinCancelled, (_, emit) => {
      if (this.state.status === 'pin') {
        emit(this.state.copyWith({ status: 'review', pinError: null }));
      }
    });
    // This only asks. The status stays 'restoring' until the run itself comes to an end.
    this.on(CloudRestoreStopRequested, (_, emit) => {
      if (this.state.status === 'restoring') {
        this.#isStopped = true;
        emit(this.state.copyWith({ stopRequested: true }));
      }
    });
  }

  override close(): void {
    // Nobody is left to read how it goes, or to stop it.
    this.#isStopped = true;
    super.close();
  }

  async #start(emit: Emit): Promise<void> {
    this.#isStopped = false;
    emit(
      this.state.copyWith({
        status: 'planning',
        failure: null,
        pinError: null,
        stopRequested: false,
        planningDone: 0,
        planningTotal: 0,
      }),
    );
    try {
      await this.#makePlan(emit);
    } catch (error) {
      AppLogger.w(`CloudRestore: planning failed (${errorType(error)}).`);
      await this.#failFor(error, emit);
    }
  }

  async #makePlan(emit: Emit): Promise<void> {
    const { hasPin, source } = this.#parts;
    // That there is a journal matters below: it lets a backup through in which no wallet is
    // offered.
    const journal = await source.pendingResume();
    const plan = await source.plan((done, total) =>
      emit(this.state.copyWith({ planningDone: done, planningTotal: total })),
    );
    const obstacle = obstacleIn(plan, journal !== null);
    // A null plan has 'generic' as its obstacle already; testing it here narrows the type for the
    // lines below.
    if (!plan || obstacle) {
      this.#fail(obstacle ?? 'generic', emit);
      return;
    }
    const needsPin = !(await hasPin());
    // Set before the review is shown, because a confirmation without a plan does nothing.
    this.#plan = plan;
    // The items take only what the list shows, so the phrases stay in the plan. Sorting makes a
    // copy and leaves the plan's own order: wallets created at 2 and 1 are listed as 1, 2.
    emit(
      this.state.copyWith({
        needsPin,
        status: 'review',
        items: plan.offeredSeeds
          .toSorted((a, b) => a.createdAtMs - b.createdAtMs)
          .map(
            (seed) =>
              new CloudRestoreItem({
                fingerprint: seed.fingerprint,
                coin: CoinType[seed.coin],
                displayName: seed.displayName,
                createdAtMs: seed.createdAtMs,
                alreadyOnPhone: source.existingWalletFor(seed) !== null,
                isDeleted: seed.archived,
              }),
          ),
        unknownWallets: plan.unknownSeeds.length,
        extras: extrasOf(plan),
        backedUpAtMs: plan.branches[0]?.header.createdAtMs ?? null,
        olderThanLatest: plan.unreadableTips.length > 0,
        resuming: journal !== null,
        resumedRestored: journal?.restored.size ?? 0,
      }),
    );
  }

  async #submitPin(pin: string, confirmation: string, emit: Emit): Promise<void> {
    if (this.state.status !== 'pin') {
      return;
    }
    // The PIN is checked before its confirmation, and the first complaint wins: '12345' typed
    // twice is told about its length, '123456' with '123457' about the mismatch.
    const pinError = Validators.pin(pin) ?? Validators.pinConfirmation(confirmation, pin);
    if (pinError !== null) {
      emit(this.state.copyWith({ pinError, pinRefusals: this.state.pinRefusals + 1 }));
      return;
    }
    emit(this.state.copyWith({ pinCreatedHere: true, pinError: null }));
    await this.#run(pin, emit);
  }

  /**
   * A null PIN means that the app has one already. The PIN goes straight to the source and is not
   * put into the state.
   */
  async #run(pin: string | null, emit: Emit): Promise<void> {
    const plan = this.#plan;
    if (!plan) {
      return;
    }
    this.#isStopped = false;
    // Counts only wallets that are not on the phone: with two in the backup and one of them here,
    // the total is 1.
    const progress = new CloudRestoreProgress({
      phase: 'wallets',
      done: 0,
      total: this.state.toRestore.length,
      coin: null,
      displayName: null,
    });
    emit(this.state.copyWith({ status: 'restoring', stopRequested: false, progress }));
    let report: CloudRestoreReport;
    try {
      report = await this.#parts.source.run({
        plan,
        pin,
        // Copies the state of that moment, so a stop requested meanwhile is not overwritten.
        onProgress: (progress) => emit(this.state.copyWith({ progress })),
        // A function, so the run sees a stop that comes after it began; a plain value would stay
        // false.
        shouldStop: () => this.#isStopped,
      });
    } catch (error) {
      AppLogger.e(`CloudRestore: run failed (${errorType(error)}).`);
      await this.#failFor(error, emit);
      return;
    }
    // Engines in use are reported, not thrown, so without this check the restore would pass for
    // done.
    if (report.blocked !== null) {
      this.#fail('engineBusy', emit);
      return;
    }
    // The status is still 'restoring' while the decoys are fetched, so done means that both parts
    // are over.
    const decoysRestored = await this.#restoreDecoys(plan, report);
    emit(this.state.copyWith({ status: 'done', report, decoysRestored, stopRequested: false }));
  }

  /**
   * Gives 0 when the report has no adoption, and also when the decoys fail: the wallets are
   * restored by then, and the restore still counts as done.
   */
  async #restoreDecoys(plan: RestorePlan, { adoption }: CloudRestoreReport): Promise<number> {
    const { decoys } = this.#parts;
    if (!decoys || !adoption) {
      return 0;
    }
    try {
      return await decoys.restoreFrom(plan);
    } catch (error) {
      AppLogger.w(`CloudRestore: decoys not restored (${errorType(error)}).`);
      return 0;
    }
  }

  /**
   * The network is asked before the failure is shown, to tell a phone without a connection from a
   * cloud that doesn't answer.
   */
  async #failFor(error: unknown, emit: Emit): Promise<void> {
    this.#fail(await orUnreachable(restoreFailureOf(error), this.#parts.network), emit);
  }

  #fail(failure: CloudRestoreFailure, emit: Emit): void {
    emit(this.state.copyWith({ status: 'failed', failure, stopRequested: false }));
  }
}

/** Why there is nothing to restore. */
function obstacleIn(plan: RestorePlan | null, isResuming: boolean): CloudRestoreFailure | null {
  if (!plan) {
    return 'generic';
  }
  if (plan.generationCount === 0) {
    return 'nothingFound';
  }
  // A needed newer version is an obstacle here only when nothing can be read. A readable backup
  // goes on to the checks below.
  if (!plan.hasReadableBackup) {
    return plan.needsNewerApp === null ? 'unreadable' : 'needsNewerApp';
  }
  if (plan.offeredSeeds.length > 0 || isResuming) {
    return null;
  }
  // No wallet is offered here: with one unknown seed the app is too old for it, with none the
  // backup holds no wallets.
  return plan.unknownSeeds.length > 0 ? 'needsNewerApp' : 'nothingFound';
}

export const cloudRestoreBlocToken = token<CloudRestoreBloc>('CloudRestoreBloc');
