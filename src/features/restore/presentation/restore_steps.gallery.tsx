/*
 * Shows the steps of a restore side by side, built from sample wallets without a bloc or a backup.
 * A state ready for review is the starting point, and further helpers turn it into one in progress
 * or one with a report. Small render functions then wrap each state in its step, with buttons that
 * do nothing. The page draws these under their names, followed by a failure step for each listed
 * failure.
 */
import { CloudRestoreProgress, CloudRestoreReport } from '#/core/backup/restore/restore_source';
import { RestoreAdoption } from '#/core/backup/sync/account_outcomes';
import type { CoinType } from '#/core/coins/coin_type';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { WalletMessages } from '#/l10n/wallet_messages';
import type { CloudRestoreFailure } from './cloud_restore_failure';
import { CloudRestoreItem, CloudRestoreState } from './cloud_restore_state';
import { FailureStep } from './steps/failure_step';
import { PlanningStep } from './steps/planning_step';
import { ProgressStep } from './steps/progress_step';
import { ReviewStep } from './steps/review_step';
import { SummaryStep } from './steps/summary_step';

const press = () => {};
const hourMs = 3_600_000;
/**
 * Fixed at 26 hours after the epoch. The wallets and the backup are dated 0, so the review gets a
 * backup that is 26 hours old, whenever the page is opened.
 */
const now = new Date(26 * hourMs);
const cloud = CloudRestoreState.initial('googleDrive');
const title = 'Restore from Google Drive';

/**
 * The first here wallets count as already on the phone: found(3, coin, 1) marks index 0 alone,
 * found(3, coin, 3) marks all three, and the default marks none.
 */
function found(count: number, first: CoinType, here = 0): CloudRestoreState {
  const items = sampleWallets(count, first).map(
    ({ id, coin, displayName }, index) =>
      new CloudRestoreItem({
        fingerprint: id,
        coin,
        displayName,
        createdAtMs: 0,
        alreadyOnPhone: index < here,
        isDeleted: false,
      }),
  );
  return cloud.copyWith({
    items,
    status: 'review',
    backedUpAtMs: 0,
    extras: ['contacts', 'tx_notes', 'preferences'],
  });
}

/** How far a restore of these wallets is. */
function at(state: CloudRestoreState, done: number): CloudRestoreState {
  // Past the last wallet there is no item, so coin and name become null. at(three, 3) is in phase
  // 'metadata' with 3 of 3 done, while at(forty, 1) is in phase 'wallets', on the second of 40.
  const { coin = null, displayName = null } = state.items[done] ?? {};
  const phase = done < state.items.length ? 'wallets' : 'metadata';
  return state.copyWith({
    progress: new CloudRestoreProgress({ phase, done, total: state.items.length, coin, displayName }),
  });
}

/**
 * The status stays 'review', as found set it, because here the render function picks the step and
 * not the status.
 */
function ended(state: CloudRestoreState, changes: Partial<CloudRestoreReport> = {}): CloudRestoreState {
  const failed = changes.failed ?? new Map();
  // Every wallet that didn't fail counts as restored, so with all three in failed this list is
  // empty.
  const restored = state.items.map(({ fingerprint }) => fingerprint).filter((id) => !failed.has(id));
  const adoption = new RestoreAdoption({ recordsApplied: 12 });
  // The changes are spread last and win: 'stopped at once' puts an empty restored in place of the
  // three derived ids, and a null adoption replaces the default one with 12 records.
  return state.copyWith({
    report: CloudRestoreReport.empty.copyWith({ restored, adoption, ...changes }),
  });
}

const failures: readonly CloudRestoreFailure[] = [
  'nothingFound',
  'needsNewerApp',
  'unsupported',
  'offline',
  'unreachable',
  'noAccount',
  'restricted',
  'wrongPassword',
  'cancelled',
  'engineBusy',
  'unreadable',
  'diskFull',
  'generic',
];

const review = (state: CloudRestoreState) => (
  <ReviewStep state={state} title={title} now={now} onConfirm={press} onBack={press} />
);
const progress = (state: CloudRestoreState) => (
  <ProgressStep state={state} title={title} fromFile={false} onStop={press} />
);
/**
 * openError is an argument of its own because it isn't part of the restore state; RestoreView gets
 * it from useRestoredWallet.
 */
const summary = (state: CloudRestoreState, openError: string | null = null) => (
  <SummaryStep
    state={state}
    title={title}
    fromFile={false}
    openError={openError}
    onOpen={press}
    onSetDuressPin={press}
    onContinue={press}
    onLeave={press}
  />
);

/** All steps of a restore. */
export default function RestoreSteps({ coin }: GalleryPageProps) {
  const three = found(3, coin);
  const forty = found(40, coin);
  const idsOf = ({ items }: CloudRestoreState) => items.map(({ fingerprint }) => fingerprint);
  const reasons = ['restores to a different wallet', 'no longer in the backup', WalletMessages.diskFull];
  // Pairs each of the three fingerprints with a reason by position. 'some failed' uses this map on
  // four wallets, which relies on sampleWallets giving the same first three ids for a longer list;
  // one wallet is then left as restored.
  const failed = new Map(idsOf(three).map((id, index) => [id, reasons[index] ?? '']));
  const planning = (state: CloudRestoreState, fromFile = false) => (
    <PlanningStep
      state={state}
      title={fromFile ? 'Restore Backup' : title}
      fromFile={fromFile}
      onBack={press}
    />
  );
  // The names serve as titles and as React keys, so they have to be unique.
  const samples = {
    'looking for a backup': planning(cloud),
    'reading it': planning(cloud.copyWith({ planningDone: 3, planningTotal: 8 })),
    'reading a file': planning(cloud, true),
    'one wallet': review(found(1, coin)),
    'three wallets, one is here': review(found(3, coin, 1)),
    'forty wallets': review(forty),
    'all are here': review(found(3, coin, 3)),
    'going on, from an older backup': review(
      three.copyWith({ resuming: true, resumedRestored: 2, olderThanLatest: true, unknownWallets: 2 }),
    ),
    'at the first wallet': progress(at(three, 0)),
    'at the second one': progress(at(forty, 1)),
    'being stopped': progress(at(forty, 1).copyWith({ stopRequested: true })),
    'at the rest': progress(at(three, 3)),
    'one is back': summary(ended(found(1, coin))),
    'forty are back, with decoys': summary(ended(forty).copyWith({ decoysRestored: 2 })),
    'all were here': summary(ended(three, { alreadyHere: idsOf(three) })),
    'some failed': summary(ended(found(4, coin), { failed })),
    'all failed': summary(ended(three, { failed, adoption: null, adoptionError: 'full' })),
    stopped: summary(ended(three, { stopped: true, adoption: null })),
    'stopped at once': summary(ended(three, { stopped: true, adoption: null, restored: [] })),
    'without the data': summary(ended(three, { adoption: null, adoptionError: 'offline' })),
    'a wallet that doesn’t open': summary(ended(three), 'Something went wrong with your wallet.'),
  };
  return (
    <Samples>
      {Object.entries(samples).map(([name, step]) => (
        <Sample key={name} title={name}>
          <div style={{ height: 640, margin: '0 -20px' }}>{step}</div>
        </Sample>
      ))}
      {failures.map((failure) => (
        <Sample key={failure} title={failure}>
          <div style={{ height: 640, margin: '0 -20px' }}>
            <FailureStep
              failure={failure}
              provider="googleDrive"
              title={title}
              fromFile={false}
              onRetry={press}
              onLeave={press}
            />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
