/*
 * Drives the setup cubit with a faked duress service and checks the steps, the answers of back,
 * the refused PINs and what reaches the service. The helper open builds and loads a cubit, goTo
 * walks it to a step by valid entries, and the tests go on from there by hand. The fakes, the
 * biometric kind and the current cubit are shared variables, cleaned up between tests. Where a
 * call has to take time, the test holds its promise and settles it itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PinRetryLaterException } from '#/core/error/exceptions';
import type { BiometricKind } from '#/core/security/biometric_auth';
import { DuressException } from '../../domain/duress_exception';
import type { NewDuressMode } from '../../domain/duress_service';
import { DuressStatus } from '../../domain/duress_status';
import { sampleWallets } from '../../testing/sample_wallets';
import { DuressSetupCubit } from './duress_setup_cubit';
import type { DuressSetupMode, DuressSetupStep } from './duress_setup_state';

/**
 * The fake service accepts the first as the own PIN and calls the third one taken; the second is
 * free.
 */
const [ownPin, duressPin, takenPin] = ['111111', '222222', '333333'];
const wallets = sampleWallets(3);
const duress = {
  status: vi.fn(async () => DuressStatus.none.copyWith({ biometricsOn: true })),
  mirrorable: () => wallets,
  verifyOwnPin: vi.fn(async (pin: string) => pin === ownPin),
  pinIsFree: vi.fn(async (pin: string) => pin !== takenPin),
  pinRetryAfter: vi.fn(() => 0),
  enable: vi.fn(async (_mode: NewDuressMode, _onProgress?: (created: number) => void) => {}),
  turnOn: vi.fn(async (_pin: string, _options: object) => {}),
  changeDuressPin: vi.fn(async (_pin: string) => {}),
};
const tellWhoLeft = vi.fn();
/**
 * Read when the cubit loads, so a test has to change it before it calls open.
 */
let kind: BiometricKind;
let setup: DuressSetupCubit;
beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue();
  kind = 'fingerprint';
});
// Resetting drops recorded calls and unused one-time answers, so that none reaches the next test;
// restoring gives console.warn back.
afterEach(() => {
  setup.close();
  vi.resetAllMocks();
  vi.restoreAllMocks();
});

async function open(mode: DuressSetupMode): Promise<void> {
  setup = new DuressSetupCubit(mode, {
    duress,
    biometricKind: async () => kind,
    backupProvider: async () => null,
    tellWhoLeft,
  });
  await setup.load();
}

/** As someone who makes no mistakes. */
async function goTo(step: DuressSetupStep): Promise<void> {
  // Biometrics has no entry: a walk that is expected to go past that step fails there instead of
  // choosing an answer.
  const ways: Record<string, () => unknown> = {
    intro: () => setup.start(),
    currentPin: () => setup.submitCurrentPin(ownPin),
    pin: () => setup.submitPin(duressPin),
    confirm: () => setup.submitConfirm(duressPin),
    decoys: () => setup.confirmDecoys(),
  };
  while (setup.state.step !== step) {
    const { step: before } = setup.state;
    await ways[before]?.();
    // Stops a walk whose step does not move on, which would otherwise loop for ever.
    expect(setup.state.step).not.toBe(before);
  }
}

test('the wallets that stay ticked get decoys, one after the other', async () => {
  await open('create');
  await goTo('decoys');
  // All three start ticked, so this unticks them, and the confirmation that follows must have no
  // effect.
  for (const { id } of wallets) {
    setup.toggleWallet(id);
  }
  await setup.confirmDecoys();
  expect(setup.state.step).toBe('decoys');
  // Ticks the second and the third again, so the decoy count has to come out as 2.
  for (const { id } of wallets.slice(1)) {
    setup.toggleWallet(id);
  }
  await goTo('biometrics');
  const creation = Promise.withResolvers<void>();
  duress.enable.mockImplementationOnce((_mode, onProgress) => {
    onProgress?.(1);
    return creation.promise;
  });
  // Not awaited: the cubit runs up to the pending enable at once, so the progress of 1 is already
  // in the state on the next line.
  const running = setup.chooseBiometrics({ turnOff: true });
  expect(setup.state).toMatchObject({ step: 'working', created: 1 });
  // True means handled, though nothing moves: the page must stay while decoys are being made.
  expect(setup.back()).toBe(true);
  creation.resolve();
  await running;
  expect(setup.state).toMatchObject({ step: 'done', decoyCount: 2, biometricsOn: false });
  expect(duress.enable.mock.calls.map(([mode]) => mode)).toEqual([
    { pin: duressPin, turnOffBiometrics: true, walletIds: new Set(wallets.slice(1).map(({ id }) => id)) },
  ]);
});

test('decoys are turned on again, or get another PIN, without being asked what does not matter', async () => {
  // Without biometrics there is nothing to turn off, so the walk skips that step and the option is
  // false.
  kind = 'none';
  await open('turnOn');
  await goTo('done');
  expect(duress.turnOn.mock.calls).toEqual([[duressPin, { turnOffBiometrics: false }]]);
  // Here biometrics are available and on, and changing the PIN still goes by without the question.
  kind = 'fingerprint';
  await open('changePin');
  await goTo('done');
  expect(duress.changeDuressPin.mock.calls).toEqual([[duressPin]]);
});

test.each<[mode: DuressSetupMode, step: DuressSetupStep, answer: boolean, to: DuressSetupStep]>([
  ['create', 'intro', false, 'intro'],
  ['create', 'currentPin', true, 'intro'],
  ['changePin', 'currentPin', false, 'currentPin'],
  ['create', 'pin', false, 'pin'],
  ['create', 'confirm', true, 'pin'],
  ['create', 'decoys', true, 'pin'],
  ['create', 'biometrics', true, 'decoys'],
  ['turnOn', 'biometrics', true, 'pin'],
  ['changePin', 'done', false, 'done'],
])('%s: back from "%s" answers %s and leads to "%s"', async (mode, step, answer, to) => {
  await open(mode);
  await goTo(step);
  expect([setup.back(), setup.state.step]).toEqual([answer, to]);
});

test('nobody gets away while a PIN is being checked, and a second one is not looked at', async () => {
  await open('create');
  await goTo('currentPin');
  const check = Promise.withResolvers<boolean>();
  duress.verifyOwnPin.mockReturnValueOnce(check.promise);
  const checking = setup.submitCurrentPin(ownPin);
  // Returns at once because checking is set, while the first call still waits for its promise.
  await setup.submitCurrentPin(takenPin);
  expect([setup.back(), setup.state.step]).toEqual([true, 'currentPin']);
  check.resolve(true);
  await checking;
  expect(setup.state.step).toBe('pin');
  expect(duress.verifyOwnPin).toHaveBeenCalledTimes(1);
});

test('each refused PIN is told, with the reason and the wait', async () => {
  await open('create');
  await goTo('currentPin');
  await setup.submitCurrentPin(duressPin);
  expect(setup.state).toMatchObject({ pinError: 'incorrect', rejected: true, cooldown: null });

  await goTo('pin');
  await setup.submitPin(ownPin);
  const first = setup.state;
  await setup.submitPin(ownPin);
  expect(first).toMatchObject({ step: 'pin', pinError: 'own', rejected: true });
  // Equal states would not be drawn again, and the entry would wait for ever.
  expect(setup.state).not.toEqual(first);
  // The own PIN is compared inside the cubit, so the service is not asked about it.
  expect(duress.pinIsFree).not.toHaveBeenCalled();

  // 5,000 milliseconds of wait become 5 seconds left.
  duress.pinRetryAfter.mockReturnValueOnce(5_000);
  await setup.submitPin(takenPin);
  expect(setup.state).toMatchObject({ pinError: 'taken', cooldown: { secondsLeft: 5 } });

  duress.pinIsFree.mockRejectedValueOnce(new PinRetryLaterException(9_000, 'The disk is full.'));
  await setup.submitPin(duressPin);
  expect(setup.state).toMatchObject({ failed: false, cooldown: { deviceTrouble: 'The disk is full.' } });

  // An error whose message holds the PIN, to see that the logged warning does not repeat it.
  duress.pinIsFree.mockRejectedValueOnce(new Error('222222 has no slot'));
  await setup.submitPin(duressPin);
  expect(setup.state).toMatchObject({ step: 'pin', failed: true, checking: false });
  expect(`${vi.mocked(console.warn).mock.calls}`).not.toContain(duressPin);

  await goTo('confirm');
  await setup.submitConfirm(takenPin);
  expect(setup.state).toMatchObject({ step: 'pin', pinError: 'mismatch' });
});

test('after a failure the next try needs no PIN again', async () => {
  await open('create');
  await goTo('biometrics');
  duress.enable.mockRejectedValueOnce(new DuressException());
  await setup.chooseBiometrics({ turnOff: false });
  expect(setup.state).toMatchObject({ step: 'decoys', failed: true, picked: wallets });
  await setup.confirmDecoys();
  await setup.chooseBiometrics({ turnOff: false });
  expect(setup.state.step).toBe('done');
  expect(duress.enable.mock.calls.map(([{ pin }]) => pin)).toEqual([duressPin, duressPin]);
});

test('whoever left before the failure is told', async () => {
  await open('create');
  await goTo('biometrics');
  duress.enable.mockRejectedValueOnce(new DuressException());
  const change = setup.chooseBiometrics({ turnOff: false });
  // Closing before the rejection is handled sends the cubit down the path where no page is left to
  // show the failure.
  setup.close();
  await change;
  expect(tellWhoLeft).toHaveBeenCalledWith("Duress mode couldn't be set up. Nothing was changed.");
});
