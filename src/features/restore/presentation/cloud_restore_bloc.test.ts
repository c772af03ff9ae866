import { expect, test, vi } from 'vitest';
import { BackupPayload } from '#/core/backup/format/backup_payload';
import { seedRecord } from '#/core/backup/format/testing/seed_texts';
import { RestoreJournal } from '#/core/backup/restore/restore_journal';
import { RestorePlan } from '#/core/backup/restore/restore_plan';
import {
  CloudRestoreReport,
  type RestoreRun,
  type RestoreSource,
} from '#/core/backup/restore/restore_source';
import { RestoreAdoption } from '#/core/backup/sync/account_outcomes';
import { BackupReadOnlyException } from '#/core/backup/sync/sync_exceptions';
import { type CloudStoreErrorKind, CloudStoreException } from '#/core/backup/transport/cloud_store_exception';
import { EngineBusyException } from '#/core/error/exceptions';
import { CloudRestoreBloc } from './cloud_restore_bloc';
import {
  CloudRestoreConfirmed,
  CloudRestorePinSubmitted,
  CloudRestoreRetryRequested,
  CloudRestoreStarted,
  CloudRestoreStopRequested,
} from './cloud_restore_event';
import type { CloudRestoreFailure } from './cloud_restore_failure';
import type { CloudRestoreState } from './cloud_restore_state';

/**
 * The newer wallet is put first in the plan, so the review shows monero before zano only if the
 * bloc sorts them.
 */
const zano = seedRecord('<zano>').copyWith({ createdAtMs: 2 });
const monero = seedRecord('<monero>').copyWith({ createdAtMs: 1 });
/**
 * One generation and one branch are enough to get past the checks for an empty or unreadable
 * backup. The 7 in the header comes back as backedUpAtMs.
 */
const plan = new RestorePlan({
  payload: BackupPayload.empty,
  seeds: [zano, monero],
  unknownSeeds: [],
  branches: [{ header: { createdAtMs: 7 }, payload: BackupPayload.empty } as never],
  unreadable: [],
  generationCount: 1,
  needsNewerApp: null,
});
/**
 * The adoption matters: without one the bloc doesn't ask for the decoys at all.
 */
const adopted = CloudRestoreReport.empty.copyWith({
  restored: ['a', 'b'],
  adoption: new RestoreAdoption({ recordsApplied: 1 }),
});
/**
 * One of the two entries is marked as restored, hence the resumedRestored of 1 further down.
 */
const journal = RestoreJournal.start(['x', 'y'], '', 0).withRestored('x', 'a');

/**
 * Shared by all blocs here. The last test turns it off and leaves it off, so tests that need a
 * connection have to stand before it.
 */
let isConnected = true;

/**
 * The given parts are spread last and so replace the defaults. With hasPin false the bloc stops at
 * 'pin' before it restores.
 */
function newRestore(source: Partial<RestoreSource> = {}, hasPin = true) {
  const decoys = { restoreFrom: vi.fn(async () => 2) };
  const bloc = new CloudRestoreBloc({
    source: {
      plan: async () => plan,
      run: async () => adopted,
      pendingResume: async () => null,
      // Anything but null counts as a wallet on the phone, so zano is there already and monero is
      // not.
      existingWalletFor: ({ coin }) => (coin === 'zano' ? 'here' : null),
      ...source,
    },
    hasPin: async () => hasPin,
    provider: 'googleDrive',
    decoys,
    network: { isConnected: async () => isConnected },
  });
  const until = (status: CloudRestoreState['status']) =>
    vi.waitFor(() => expect(bloc.state.status).toBe(status));
  bloc.add(new CloudRestoreStarted());
  return { bloc, decoys, until };
}

test('a backup is shown, restored and followed by its decoys', async () => {
  const { bloc, decoys, until } = newRestore();
  await until('review');
  expect(bloc.state.items.map(({ coin, alreadyOnPhone }) => [coin.name, alreadyOnPhone])).toEqual([
    ['monero', false],
    ['zano', true],
  ]);
  expect(bloc.state).toMatchObject({ backedUpAtMs: 7, resuming: false, needsPin: false });
  bloc.add(new CloudRestoreConfirmed());
  await until('done');
  expect(bloc.state).toMatchObject({ report: adopted, decoysRestored: 2 });

  // Fails once, in place of the usual 2. The second restore still ends as done, and its count
  // falls back to 0 instead of keeping the 2 of the first.
  decoys.restoreFrom.mockRejectedValueOnce(new Error('busy'));
  bloc.add(new CloudRestoreRetryRequested());
  await until('review');
  bloc.add(new CloudRestoreConfirmed());
  await until('done');
  expect(bloc.state.decoysRestored).toBe(0);
});

test('a phone without a PIN gets one first, and each refusal is told anew', async () => {
  const run = vi.fn(async (_: RestoreRun) => adopted);
  const { bloc, until } = newRestore({ run }, false);
  await until('review');
  bloc.add(new CloudRestoreConfirmed());
  await until('pin');
  const told: (string | null)[] = [];
  bloc.addListener(() => told.push(bloc.state.pinError));
  const submit = (pin: string, confirmation = pin) =>
    bloc.add(new CloudRestorePinSubmitted({ pin, confirmation }));
  // Five digits fail the check of the PIN itself. The next two pass it and differ from their
  // confirmation. Those two are told in the same words, and pinRefusals is what sets their states
  // apart.
  submit('12345');
  submit('123456', '123457');
  submit('123456', '123458');
  expect(told).toEqual(['Enter a 6-digit PIN', 'PINs do not match', 'PINs do not match']);
  // No refusal may start a run or claim that a PIN was created.
  expect([run.mock.calls, bloc.state.pinCreatedHere]).toEqual([[], false]);
  submit('123456');
  await until('done');
  expect([run.mock.lastCall?.[0].pin, bloc.state.pinCreatedHere]).toEqual(['123456', true]);
});

test('a restore ends between two wallets once it is stopped or nobody looks at it, and goes on later', async () => {
  const runs: RestoreRun[] = [];
  // Each run puts its own resolve here, so the test decides when that run ends.
  let finish = (_: CloudRestoreReport) => {};
  const run = (restore: RestoreRun) => {
    runs.push(restore);
    return new Promise<CloudRestoreReport>((resolve) => {
      finish = resolve;
    });
  };
  const { bloc, decoys, until } = newRestore({ run, pendingResume: async () => journal });
  await until('review');
  expect(bloc.state).toMatchObject({ resuming: true, resumedRestored: 1 });
  bloc.add(new CloudRestoreConfirmed());
  // A retry during a restore is ignored. Were it not, the status would be 'planning' on the next
  // line.
  bloc.add(new CloudRestoreRetryRequested());
  expect([bloc.state.status, runs[0]?.shouldStop()]).toEqual(['restoring', false]);
  bloc.add(new CloudRestoreStopRequested());
  expect([bloc.state.stopRequested, runs[0]?.shouldStop()]).toEqual([true, true]);
  // A stopped run ends as done, not as failed. Its report has no adoption, so the decoys are left
  // alone.
  finish(CloudRestoreReport.empty.copyWith({ stopped: true }));
  await until('done');
  expect(decoys.restoreFrom).not.toHaveBeenCalled();

  bloc.add(new CloudRestoreRetryRequested());
  await until('review');
  bloc.add(new CloudRestoreConfirmed());
  // The stop of the first run must not carry over into the second.
  expect(runs[1]?.shouldStop()).toBe(false);
  // Closing the bloc asks the run to stop just as the stop event does.
  bloc.close();
  expect(runs[1]?.shouldStop()).toBe(true);
});

const stored = (kind: CloudStoreErrorKind) => new CloudStoreException(kind, '');
// 'throttled' is first taken for 'offline' and becomes 'unreachable' because the phone has a
// connection. 'quota' has no failure of its own and ends as 'generic'.
test.each<[unknown, CloudRestoreFailure]>([
  [new Error('the journal is unreadable'), 'generic'],
  [new Error('ENOSPC: no space left on device'), 'diskFull'],
  [new EngineBusyException(), 'engineBusy'],
  [new BackupReadOnlyException(), 'needsNewerApp'],
  [stored('throttled'), 'unreachable'],
  [stored('noAccount'), 'noAccount'],
  [stored('authRevoked'), 'restricted'],
  [stored('remoteDeleted'), 'nothingFound'],
  [stored('quota'), 'generic'],
])('%s ends as "%s", wherever it comes from', async (error, failure) => {
  // A function, so the rejected promise is made only when the bloc calls for it and is never left
  // unhandled.
  const reject = () => Promise.reject(error);
  for (const source of [{ pendingResume: reject }, { plan: reject }, { run: reject }]) {
    const { bloc, until } = newRestore(source);
    // The first two sources fail during planning, without help. A run begins only after the review
    // is confirmed.
    if ('run' in source) {
      await until('review');
      bloc.add(new CloudRestoreConfirmed());
    }
    await until('failed');
    expect(bloc.state.failure).toBe(failure);
  }
});

// Each row changes the good plan just enough to meet one obstacle. Without branches nothing is
// readable, and needsNewerApp then decides between 'unreadable' and 'needsNewerApp'.
test.each<[string, Partial<RestorePlan> | null, CloudRestoreFailure | null]>([
  ['no plan', null, 'generic'],
  ['an empty account', { generationCount: 0, branches: [] }, 'nothingFound'],
  ['a backup whose keys have not arrived', { branches: [] }, 'unreadable'],
  ['a backup of a later version', { branches: [], needsNewerApp: 'newer format' }, 'needsNewerApp'],
  ['no wallet', { seeds: [] }, 'nothingFound'],
  ['wallets of a later version', { seeds: [], unknownSeeds: [{} as never] }, 'needsNewerApp'],
])('%s is told as it is', async (_, changes, failure) => {
  // Null changes give a null plan, which is the first row.
  const { bloc, until } = newRestore({ plan: async () => changes && plan.copyWith(changes) });
  await until('failed');
  expect(bloc.state.failure).toBe(failure);
});

test('the last wallet may have been deleted by mistake: a backup of deleted ones offers them', async () => {
  const seeds = [zano, monero].map((seed) => seed.copyWith({ archived: true }));
  const { bloc, until } = newRestore({ plan: async () => plan.copyWith({ seeds }) });
  await until('review');
  expect(bloc.state.items.map(({ isDeleted }) => isDeleted)).toEqual([true, true]);
});

// The journal lets a plan without wallets through to the review. The blocked report is an ordinary
// result, not an error, and still has to end as a failure.
test('a stopped restore goes on without any wallet in the backup, and engines in use are no success', async () => {
  const { bloc, until } = newRestore({
    plan: async () => plan.copyWith({ seeds: [] }),
    pendingResume: async () => journal,
    run: async () => CloudRestoreReport.empty.copyWith({ blocked: 'another profile is loading' }),
  });
  await until('review');
  bloc.add(new CloudRestoreConfirmed());
  await until('failed');
  expect(bloc.state.failure).toBe('engineBusy');
});

// The same kind of error would end as 'unreachable' if the phone had a connection.
test('only a phone without a connection is told that it has none', async () => {
  isConnected = false;
  const { bloc, until } = newRestore({ plan: () => Promise.reject(stored('offline')) });
  await until('failed');
  expect(bloc.state.failure).toBe('offline');
});
