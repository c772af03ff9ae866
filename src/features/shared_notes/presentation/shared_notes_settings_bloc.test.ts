/*
 * Drives the bloc with fakes for its four parts and compares its state after each event. The fake
 * identity check leaves its promise open, so a test can look at the state during the check and
 * settle it afterwards. What a handler emits before its first await can be read on the next line;
 * what comes later needs a wait. The fakes are shared by all tests and set up anew before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { AuthFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import type { ViewSeedParams } from '#/core/seed_access/view_seed_params';
import type { SharedNotesEnableResult } from '#/core/shared_notes/shared_notes_sync_service';
import { SharedNotesSettingsBloc } from './shared_notes_settings_bloc';
import {
  SharedNotesAuthorChanged,
  SharedNotesLoadRequested,
  SharedNotesReauthCancelled,
  SharedNotesReauthWithPin,
  SharedNotesToggled,
} from './shared_notes_settings_event';

const sharedNotes = {
  isEnabled: vi.fn<(walletId: string) => boolean>(),
  author: () => '',
  setAuthor: vi.fn(async () => {}),
  enable: vi.fn<(author: string) => Promise<SharedNotesEnableResult>>(),
  disable: vi.fn(async () => {}),
};
const session = { walletId: 'zano_1' as string | null };
let hasBiometrics: boolean;
/**
 * One entry for each check that was begun, the latest at the end.
 */
let answers: PromiseWithResolvers<Result<void>>[];
const reauthenticate = vi.fn<(params: ViewSeedParams) => Promise<Result<void>>>();

beforeEach(() => {
  vi.clearAllMocks();
  // clearAllMocks forgets the calls but keeps the return values. Without these lines a
  // 'walletBusy' set by one test would still be the answer in the next.
  sharedNotes.isEnabled.mockReturnValue(false);
  sharedNotes.enable.mockResolvedValue('ok');
  session.walletId = 'zano_1';
  hasBiometrics = false;
  answers = [];
  reauthenticate.mockImplementation(() => {
    const answer = Promise.withResolvers<Result<void>>();
    answers.push(answer);
    return answer.promise;
  });
});

/**
 * setImmediate runs after the pending promise callbacks, so a chain of awaits on settled promises
 * is through by then.
 */
const settle = () => new Promise((resolve) => setImmediate(resolve));

/**
 * The load must be over before a test toggles, since the toggle chooses between biometrics and the
 * PIN by what the load found out.
 */
async function open(name = 'Anna'): Promise<SharedNotesSettingsBloc> {
  const bloc = new SharedNotesSettingsBloc({
    sharedNotes,
    session,
    checkOptions: { call: async () => ok(hasBiometrics) },
    reauthenticate: { call: reauthenticate },
  });
  bloc.add(new SharedNotesLoadRequested());
  await settle();
  bloc.add(new SharedNotesAuthorChanged({ text: name }));
  return bloc;
}

async function answer(result: Result<void>): Promise<void> {
  // Settles the latest check and lets the bloc react to it before the test goes on.
  answers.at(-1)?.resolve(result);
  await settle();
}

/**
 * A refusal from which PinCooldown.after makes an active cooldown, as the first test checks.
 */
const wrong = fail(new AuthFailure('no', 5_000));

test('whoever has the PIN can share, after a name was given', async () => {
  // Two spaces around a control character leave an empty author once sanitized, so the toggle ends
  // at 'nameRequired' and no proof is asked for.
  const bloc = await open(' \u0007 ');
  bloc.add(new SharedNotesToggled({ isOn: true }));
  expect(bloc.state).toMatchObject({ status: 'ready', enabled: false, error: 'nameRequired' });

  bloc.add(new SharedNotesAuthorChanged({ text: ' Anna ' }));
  expect(bloc.state).toMatchObject({ author: 'Anna', error: null });
  // While sharing is off, a name stays in the state. It first reaches the service as the argument
  // of enable, and through setAuthor for changes after that.
  expect(sharedNotes.setAuthor).not.toHaveBeenCalled();
  bloc.add(new SharedNotesToggled({ isOn: true }));
  expect(bloc.state).toMatchObject({ status: 'reauth', isAskingForPin: true });

  bloc.add(new SharedNotesReauthWithPin({ pin: '111111' }));
  expect(bloc.state).toMatchObject({ status: 'authenticating', isAskingForPin: true });
  await answer(wrong);
  expect(bloc.state).toMatchObject({ status: 'reauth', error: 'wrongPin', enabled: false });
  expect(bloc.state.pinCooldown?.isActive).toBe(true);

  bloc.add(new SharedNotesReauthWithPin({ pin: '135790' }));
  await answer(ok());
  expect(sharedNotes.enable).toHaveBeenCalledExactlyOnceWith('Anna');
  expect(bloc.state).toMatchObject({ status: 'ready', enabled: true, error: null });

  bloc.add(new SharedNotesAuthorChanged({ text: 'Anna B' }));
  expect(sharedNotes.setAuthor).toHaveBeenCalledExactlyOnceWith('zano_1', 'Anna B');
  bloc.add(new SharedNotesToggled({ isOn: false }));
  expect(bloc.state).toMatchObject({ status: 'ready', enabled: false });
  expect(sharedNotes.disable).toHaveBeenCalledOnce();
});

test('biometrics are asked over the settings, and the PIN after them without an error', async () => {
  hasBiometrics = true;
  const bloc = await open();
  bloc.add(new SharedNotesToggled({ isOn: true }));
  expect(bloc.state).toMatchObject({ status: 'authenticating', isAskingForPin: false, enabled: false });
  expect(reauthenticate).toHaveBeenCalledWith(expect.objectContaining({ biometric: true, pin: null }));
  // The same refusal as for a wrong PIN, but after biometrics it sets biometricFailed and leaves
  // the error null.
  await answer(wrong);
  expect(bloc.state).toMatchObject({ status: 'reauth', biometricFailed: true, error: null });
  bloc.add(new SharedNotesReauthCancelled());
  expect(bloc.state).toMatchObject({ status: 'ready', biometricFailed: false });
});

test('a check that breaks leads back to the PIN', async () => {
  const bloc = await open();
  bloc.add(new SharedNotesToggled({ isOn: true }));
  bloc.add(new SharedNotesReauthWithPin({ pin: '135790' }));
  // The call rejects here instead of returning a failure. The bloc has to treat both alike, or it
  // would stay in 'authenticating' for good.
  answers.at(-1)?.reject(new Error('disk'));
  await settle();
  expect(bloc.state).toMatchObject({ status: 'reauth', enabled: false });
});

// The two ways out are caught by different conditions: cancelling moves the status to 'ready',
// while closing leaves it at 'authenticating' and is noticed through emit.isDone.
test.each([
  [
    'goes back to the settings',
    (bloc: SharedNotesSettingsBloc) => bloc.add(new SharedNotesReauthCancelled()),
  ],
  ['leaves the page', (bloc: SharedNotesSettingsBloc) => bloc.close()],
])('who %s while the PIN is checked shares nothing', async (_, leave) => {
  const bloc = await open();
  bloc.add(new SharedNotesToggled({ isOn: true }));
  bloc.add(new SharedNotesReauthWithPin({ pin: '135790' }));
  leave(bloc);
  await answer(ok());
  expect(sharedNotes.enable).not.toHaveBeenCalled();
  expect(bloc.state.enabled).toBe(false);
});

// The person is accepted here and the service declines afterwards. Its answer turns up unchanged
// as the error.
test.each(['walletBusy', 'unavailable'] as const)('a wallet that can not share: %s', async (result) => {
  sharedNotes.enable.mockResolvedValue(result);
  const bloc = await open();
  bloc.add(new SharedNotesToggled({ isOn: true }));
  bloc.add(new SharedNotesReauthWithPin({ pin: '135790' }));
  await answer(ok());
  expect(bloc.state).toMatchObject({ status: 'ready', enabled: false, error: result });
});
