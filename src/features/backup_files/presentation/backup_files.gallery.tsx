/*
 * Lays out the backup screens in their many states for the gallery, with fixed data and callbacks
 * that do nothing. Small helpers turn a status or a cubit state into a view, and a table pairs
 * each such view with a title. The states are made with copyWith from the initial ones, so no
 * cubit, service or file is involved. The lists of unreadable wallets come last, outside the frame
 * of fixed height that the pages get.
 */
import { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleStatus } from '#/features/cloud_backup/testing/sample_backup';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { type CreateBackupFileError, CreateBackupFileState } from './create/create_backup_file_state';
import { PasswordStep } from './create/password_step';
import { SavedStep } from './create/saved_step';
import { UnreadableWallets } from './create/show_unreadable_wallets';
import { BackupManagerView } from './manager/backup_manager_view';
import { RestoreChooser, SaveChooser } from './manager/chooser_view';
import { type OpenBackupFileError, OpenBackupFileState } from './open/open_backup_file_state';
import { OpenPasswordStep } from './open/open_password_step';

/**
 * One callback for all the views, since nothing here should react.
 */
const press = () => {};
const dayMs = 86_400_000;
/**
 * A fixed present, eight days after the epoch, so that the ages shown don't change from day to
 * day.
 */
const now = new Date(8 * dayMs);

/**
 * The null comes first and shows the page without an error.
 */
const createErrors: readonly (CreateBackupFileError | null)[] = [
  null,
  'passwordTooShort',
  'passwordMismatch',
  'nothingToBackUp',
  'saveFailed',
];
const openErrors: readonly (OpenBackupFileError | null)[] = [
  null,
  'wrongPassword',
  'damaged',
  'needsNewerApp',
];

/**
 * Without a cloud the provider is null. A null status with a provider is the state in which the
 * backup is still being read.
 */
const manager = (status: CloudBackupStatus | null, hasCloud = true) => (
  <BackupManagerView
    provider={hasCloud ? 'googleDrive' : null}
    status={status}
    now={now}
    onBack={press}
    onOpen={press}
  />
);
/**
 * The const assertion keeps the provider a literal type, which a plain string would not satisfy.
 */
const chooser = { provider: 'googleDrive', onClose: press, onCloud: press, onFiles: press } as const;
const creating = CreateBackupFileState.initial.copyWith({ step: 'password' });
/**
 * A creation time of 0 is the epoch, a real date and not a missing one.
 */
const opening = OpenBackupFileState.initial.copyWith({ step: 'password', createdAtMs: 0 });
const create = (state: CreateBackupFileState) => (
  <PasswordStep state={state} onEdited={press} onSave={press} onBack={press} />
);
const open = (state: OpenBackupFileState) => (
  <OpenPasswordStep state={state} onEdited={press} onOpen={press} onBack={press} />
);

/** All that leads to a backup, and a backup file on its way out and in. */
export default function BackupFiles({ coin }: GalleryPageProps) {
  // Wallet names follow the coin of the gallery page, so the list is rebuilt with it.
  const unreadable = (count: number) => (
    <UnreadableWallets
      names={sampleWallets(count, coin).map(({ displayName }) => displayName)}
      actions={[
        { label: 'Cancel', style: 'neutral', onPressed: press },
        { label: 'Back up the others', style: 'preferred', onPressed: press },
      ]}
    />
  );
  // The keys serve as titles and as React keys, so they must differ: an equal one would replace
  // the earlier page. The error is part of the title for that reason, and the page without one is
  // called 'a new password: null'.
  const pages = {
    'backups, without a cloud': manager(null, false),
    'backups, being read': manager(null),
    'the cloud backup is off': manager(CloudBackupStatus.disabled),
    'it is on': manager(sampleStatus({ lastVerifiedAtMs: 8 * dayMs })),
    'it is too old': manager(sampleStatus()),
    'it is paused': manager(sampleStatus({ pauseReason: 'quota' })),
    'where to save': <SaveChooser {...chooser} isOn />,
    'where to restore from': <RestoreChooser {...chooser} />,
    ...Object.fromEntries(
      createErrors.map((error) => [`a new password: ${error}`, create(creating.copyWith({ error }))]),
    ),
    'being made': create(creating.copyWith({ step: 'working' })),
    saved: <SavedStep fileName="RivevirOvuvor-Backup-2026-12-31 (12).twbackup" onDone={press} />,
    ...Object.fromEntries(
      openErrors.map((error) => [`the file's password: ${error}`, open(opening.copyWith({ error }))]),
    ),
    'being opened': open(opening.copyWith({ step: 'opening' })),
  };
  // One, three and forty names show the list short, longer and far beyond the usual.
  return (
    <Samples>
      {Object.entries(pages).map(([title, page]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 560, margin: '0 -20px' }}>{page}</div>
        </Sample>
      ))}
      {[1, 3, 40].map((count) => (
        <Sample key={count} title={`can't be read: ${count}`}>
          {unreadable(count)}
        </Sample>
      ))}
    </Samples>
  );
}
