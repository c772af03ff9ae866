/*
 * Gallery page that draws the switch card once for each state worth seeing. A helper lays a
 * partial backup status over the initial state, and the lists of pauses, failures and works are
 * expanded into one sample per entry. Time is fixed, so the texts that depend on it don't change
 * between visits.
 */
import type { BackupPauseReason } from '#/core/backup/sync/backup_pause_reason';
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { sampleCoverage, sampleStatus } from '../testing/sample_backup';
import type { CloudBackupSettingsError } from './cloud_backup_settings_error';
import { CloudBackupSettingsState, type CloudBackupWork } from './cloud_backup_settings_state';
import { SwitchCard } from './switch_card';

const minuteMs = 60_000;
/**
 * Three hours after the epoch, 10,800,000 ms, which leaves room for sample times that lie before
 * it.
 */
const now = new Date(3 * 60 * minuteMs);

/**
 * Each reason becomes a sample titled 'paused: …' on a state that is otherwise ready.
 */
const pauses: readonly BackupPauseReason[] = [
  'accountChanged',
  'authRevoked',
  'noAccount',
  'restricted',
  'wrongPassword',
  'remoteDeleted',
  'quota',
  'needsNewerApp',
  'unsupported',
];
/**
 * Errors that share no name with a pause above. 'wrongPin' isn't among them, because the settings
 * view shows that one at the PIN gate and not on this card.
 */
const failures: readonly CloudBackupSettingsError[] = [
  'offline',
  'unreachable',
  'diskFull',
  'notConfigured',
  'cancelled',
  'engineBusy',
  'restoreFailed',
  'walletGone',
  'generic',
];
/**
 * Each entry sets `work` together with the status 'working', the pair that makes the card show
 * progress.
 */
const works: readonly CloudBackupWork[] = [
  'enabling',
  'disabling',
  'backingUp',
  'checking',
  'removing',
  'addingBack',
  'restoring',
  'erasing',
];

/** What the switch's card says while the backup runs, waits, pauses or fails. */
export default function CloudBackupStates({ coin }: GalleryPageProps) {
  const wallets = sampleWallets(8, coin);
  // Builds a ready state for Google Drive, where `backup` names only what differs from the sample
  // status. Errors and works aren't part of the backup status, so they are added with a further
  // `copyWith`.
  const of = (backup: Partial<CloudBackupStatus>) =>
    CloudBackupSettingsState.initial.copyWith({
      status: 'ready',
      provider: 'googleDrive',
      backup: sampleStatus(backup),
    });
  // The titles are both object keys and React keys, so they must differ: a repeated one would
  // silently replace the earlier sample. Of the eight wallets 'on their way', indexes 0 to 3 are
  // captured and 4 to 7 deferred. The retry lies 12 minutes after `now`, at 11,520,000 ms.
  const states: Record<string, CloudBackupSettingsState> = {
    'backed up': of({}),
    'not yet': of({ lastVerifiedAtMs: null }),
    changed: of({ dirty: true }),
    'wallets on their way': of({
      dirty: true,
      wallets: wallets.map((wallet, index) => sampleCoverage(wallet, index < 4 ? 'captured' : 'deferred')),
    }),
    'wallets that need attention': of({ wallets: wallets.map((wallet) => sampleCoverage(wallet, 'failed')) }),
    'failed, and tried again': of({
      dirty: true,
      lastErrorText: 'offline',
      nextRetryAtMs: now.getTime() + 12 * minuteMs,
    }),
    'beside one with another password': of({ hasOtherPassword: true }),
    ...Object.fromEntries(pauses.map((pauseReason) => [`paused: ${pauseReason}`, of({ pauseReason })])),
    ...Object.fromEntries(failures.map((error) => [`failed: ${error}`, of({}).copyWith({ error })])),
    ...Object.fromEntries(works.map((work) => [work, of({}).copyWith({ status: 'working', work })])),
  };
  return (
    <Samples>
      {Object.entries(states).map(([title, state]) => (
        <Sample key={title} title={title}>
          <SwitchCard state={state} provider="Google Drive" now={now} onToggled={() => {}} />
        </Sample>
      ))}
    </Samples>
  );
}
