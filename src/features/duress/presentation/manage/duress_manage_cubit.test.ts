/*
 * Tests DuressManageCubit against mocked parts: how changes exclude each other, how failures are
 * counted, which of two overlapping loads wins, and when the state counts as empty. The mocks and
 * the news stream are shared by the tests, while the cubit is built and loaded anew before each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { BroadcastStream } from '#/toolkit/stream';
import type { DecoyBackupView } from '../../domain/decoy_backup_gateway';
import { DuressException } from '../../domain/duress_exception';
import { DuressStatus } from '../../domain/duress_status';
import { sampleWallets } from '../../testing/sample_wallets';
import { DuressManageCubit } from './duress_manage_cubit';

/**
 * What the mocked service answers unless a test says otherwise: duress mode on, two decoys,
 * biometrics on.
 */
const on = DuressStatus.none.copyWith({ state: 'on', decoys: sampleWallets(2), biometricsOn: true });
/**
 * The load in beforeEach reads from these mocks, so every test relies on them answering as
 * declared here at its start.
 */
const duress = {
  status: vi.fn(async () => on),
  turnOff: vi.fn(async () => {}),
  deleteDecoys: vi.fn(async () => {}),
  addDecoy: vi.fn(async () => {}),
  removeDecoy: vi.fn(async () => {}),
  turnOffBiometrics: vi.fn(async () => {}),
};
/**
 * Two restorable decoys, so that a drop to 0 can be told from the starting value.
 */
const view: DecoyBackupView = { provider: 'icloud', switchedOn: true, pending: false, restorable: 2 };
const backup = {
  view: vi.fn(async (): Promise<DecoyBackupView | null> => view),
  setSwitchedOn: vi.fn(async () => {}),
  restoreMissing: vi.fn(async () => 0),
};
/**
 * Emitting here plays the part of news about the backup. The stream outlives each cubit.
 */
const synced = new BroadcastStream<void>();
let manage: DuressManageCubit;
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  manage = new DuressManageCubit({
    duress,
    backup,
    biometricKind: async () => 'face',
    backupProvider: async () => 'icloud',
    followBackup: (onNews) => synced.listen(onNews),
  });
  // Tests start from a finished load, with loading false and no failures yet.
  await manage.load();
});
afterEach(() => {
  // Lets the cubit drop its subscription to the shared stream before the next test makes another
  // one.
  manage.close();
  vi.resetAllMocks();
  vi.restoreAllMocks();
});

test('one change at a time, and what came of it shows', async () => {
  // Held open by hand, so that turning off is still under way when the other changes are tried.
  const change = Promise.withResolvers<void>();
  duress.turnOff.mockReturnValueOnce(change.promise);
  const turningOff = manage.turnOff();
  // No await is needed before this check, since the cubit sets work before it first waits.
  expect(manage.state.work).toBe('turningOff');
  // These finish although the first change is still open, which shows that they are dropped and
  // not queued.
  await Promise.all([manage.turnOff(), manage.deleteDecoys(), manage.turnOffBiometrics()]);
  // Has to be set before the change is released, because the cubit reads the status again right
  // after it.
  duress.status.mockResolvedValue(on.copyWith({ state: 'off' }));
  change.resolve();
  await turningOff;
  expect(manage.state).toMatchObject({ work: null, failures: 0, status: { state: 'off' } });
  expect(duress.turnOff).toHaveBeenCalledTimes(1);
  expect([duress.deleteDecoys, duress.turnOffBiometrics].flatMap(({ mock }) => mock.calls)).toEqual([]);
});

// Each row holds a title, the call to make and the way to make it fail. The restore needs no
// preparation: restoreMissing answers 0, which the cubit takes for a failure.
test.each([
  [
    'a refusal',
    () => manage.deleteDecoys(),
    () => duress.deleteDecoys.mockRejectedValueOnce(new DuressException()),
  ],
  ['a restore that brings nothing back', () => manage.restoreFromBackup(), () => {}],
  [
    'biometrics that stay on',
    () => manage.turnOffBiometrics(),
    () => duress.turnOffBiometrics.mockRejectedValueOnce(new Error('locked')),
  ],
  [
    'a state that cannot be read',
    () => manage.load(),
    () => duress.status.mockRejectedValueOnce(new Error('gone')),
  ],
])('%s counts as one failure and changes nothing in sight', async (_, act, fail) => {
  // Comparing with a copy of this state also shows that work is null again and that status and
  // backup are as before.
  const before = manage.state;
  fail();
  await act();
  expect(manage.state).toEqual(before.copyWith({ failures: 1 }));
});

test('what reaches the backup meanwhile shows, and an answer from before does not', async () => {
  const old = Promise.withResolvers<DecoyBackupView>();
  // The first load started by the news gets the answer that is held back, the second one gets 0
  // restorable decoys.
  backup.view.mockReturnValueOnce(old.promise).mockResolvedValue({ ...view, restorable: 0 });
  synced.emit();
  synced.emit();
  await vi.waitFor(() => expect(manage.state.backup?.restorable).toBe(0));
  old.resolve(view);
  // Waits for a timer, so that the promise steps behind the late answer have run before the value
  // is checked again.
  await new Promise((resolve) => setTimeout(resolve));
  expect(manage.state.backup?.restorable).toBe(0);
});

test('there is something to manage while the backup holds decoys', async () => {
  // No decoys on this side, but the mocked backup still reports two restorable ones, so the state
  // is not empty.
  duress.status.mockResolvedValue(DuressStatus.none);
  await manage.load();
  expect(manage.state.isEmpty).toBe(false);
  // A backup that cannot be read becomes null and is not counted as a failure. With no decoys in
  // the status either, the state is then empty.
  backup.view.mockRejectedValueOnce(new Error('no connection'));
  await manage.load();
  expect(manage.state).toMatchObject({ isEmpty: true, backup: null, failures: 0 });
});
