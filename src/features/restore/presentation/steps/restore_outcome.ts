/*
 * Boils the report of a restore down to a title, a note, a next step and whether it is complete.
 * The order of the checks is their precedence: a stop comes before an adoption error, and that
 * before the normal ending.
 */
import { passingReasons } from '#/core/backup/restore/restore_source';
import { providerName } from '#/core/backup/transport/provider_name';
import type { NoteTone } from '#/design_system/steps/step_note';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import type { CloudRestoreState } from '../cloud_restore_state';

interface RestoreOutcome {
  readonly title: string;
  readonly note: {
    readonly text: string;
    readonly tone?: NoteTone;
    readonly viewKey?: string;
  } | null;
  /** What brings the rest, if anything does. */
  readonly next: string | null;
  /** All that the backup holds is here now. */
  readonly isComplete: boolean;
}

/** How a restore ended, in a few words. */
export function outcomeOf({ provider, report }: CloudRestoreState, fromFile: boolean): RestoreOutcome {
  const { adoption = null, adoptionError = null, alreadyHere = [], restored = [] } = report ?? {};
  const failures = [...(report?.failed.values() ?? [])];
  const found = new Set(alreadyHere);
  // `restored` can hold wallets that were here before, and they don't count as new: 'a' and 'b'
  // restored with 'b' already here makes 1.
  const made = restored.filter((walletId) => !found.has(walletId)).length;
  if (report?.stopped) {
    return {
      title: CloudRestoreMessages.stopped,
      note: { text: CloudRestoreMessages.cloudRestoreDoneStoppedBody(made, fromFile) },
      next: CloudRestoreMessages.continueRestore,
      isComplete: false,
    };
  }
  // One passing reason among the failures is enough to offer another try.
  const next = failures.some((reason) => passingReasons.has(reason)) ? CloudRestoreMessages.tryAgain : null;
  const onlyData = made === 0 && (adoption?.recordsApplied ?? 0) > 0;
  const title = onlyData
    ? CloudRestoreMessages.dataRestored
    : CloudRestoreMessages.cloudRestoreDoneTitle(made);
  if (adoptionError !== null) {
    const enrolLater = CloudRestoreMessages.cloudRestoreDoneEnrolLater(providerName(provider));
    const partly = fromFile ? CloudRestoreMessages.dataIncomplete : enrolLater;
    // The milder text needs a restored wallet and no failed one.
    const text = restored.length > 0 && failures.length === 0 ? partly : CloudRestoreMessages.dataMissing;
    return {
      title,
      note: { text, tone: 'warning', viewKey: 'cloud_restore_enrol_later' },
      next,
      isComplete: false,
    };
  }
  // A restore from a file never claims that the cloud backup is on.
  const isBackupOn = adoption !== null && !fromFile;
  // Without an adoption the restore isn't complete, even if no wallet has failed.
  return {
    title,
    note: isBackupOn ? { text: CloudRestoreMessages.backupIsOn, viewKey: 'cloud_restore_backup_on' } : null,
    next,
    isComplete: adoption !== null && failures.length === 0,
  };
}
