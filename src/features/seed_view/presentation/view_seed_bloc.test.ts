/*
 * Drives the bloc through real use cases on top of one mocked repository, so that what the
 * repository answers decides each path. Events go through a helper that waits until the bloc is no
 * longer busy, which lets a test list a whole walk from PIN to secrets in one call. The tests
 * check the guards between the steps, the way back after a failure, answers that come too late,
 * and how often the phrase is reported as shown.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { AuthFailure } from '#/core/error/failures';
import { fail, ok } from '#/core/error/result';
import { WalletRefusedFailure } from '#/core/lifecycle/wallet_refused_failure';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { CheckSeedReauthOptions } from '#/core/seed_access/check_seed_reauth_options';
import { FetchSeed } from '#/core/seed_access/fetch_seed';
import { ReauthenticateForSeed } from '#/core/seed_access/reauthenticate_for_seed';
import type { ViewSeedRepository } from '#/core/seed_access/view_seed_repository';
import { WalletSecrets } from '#/core/seed_access/wallet_secrets';
import { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import { ViewSeedBloc } from './view_seed_bloc';
import {
  ViewSeedCleared,
  ViewSeedConfirmToggled,
  type ViewSeedEvent,
  ViewSeedPhraseCopied,
  ViewSeedReauthWithBiometrics,
  ViewSeedReauthWithPassword,
  ViewSeedRevealRequested,
  ViewSeedSecretToggled,
} from './view_seed_event';

const secrets = WalletSecrets.available(new WalletKeyMaterial({ seed: 'zoo zoo wrong' }));
const somethingWrong = 'Something went wrong. Please try again.';

/**
 * The three use cases share this object, so a test steers them all by changing one answer here.
 */
const repository = {
  reauthenticate: vi.fn<ViewSeedRepository['reauthenticate']>(),
  canUseBiometrics: vi.fn<ViewSeedRepository['canUseBiometrics']>(),
  fetchSeed: vi.fn<ViewSeedRepository['fetchSeed']>(),
};
const onPhraseShown = vi.fn<() => Promise<void>>();
let bloc: ViewSeedBloc;

beforeEach(() => {
  // Also drops one-time answers that a test queued but did not use up, which would otherwise reach
  // the next one.
  vi.resetAllMocks();
  // By default everything succeeds; a test overrides just the answer it is about.
  repository.reauthenticate.mockResolvedValue(ok());
  repository.fetchSeed.mockResolvedValue(ok(secrets));
  bloc = new ViewSeedBloc({
    checkOptions: new CheckSeedReauthOptions(repository),
    reauthenticate: new ReauthenticateForSeed(repository),
    fetchSeed: new FetchSeed(repository),
    onPhraseShown,
  });
});

/**
 * Busy are the states whose names end in "ing", 'authenticating' and 'revealing'. Handlers that
 * pass through neither, such as the one that reports the phrase, are not waited for.
 */
async function send(...events: ViewSeedEvent[]): Promise<void> {
  for (const event of events) {
    bloc.add(event);
    await vi.waitFor(() => expect(bloc.state.status).not.toMatch(/ing$/), { interval: 1 });
  }
}
const enterPin = new ViewSeedReauthWithPassword({ pin: '123456' });
const acceptRisk = new ViewSeedConfirmToggled({ confirmed: true });
const reveal = new ViewSeedRevealRequested();
const showPhrase = new ViewSeedSecretToggled({ field: 'seed' });

test('secrets come after the PIN and the acknowledged risk, and go with the screen', async () => {
  // The first reveal is ignored because the status is still 'prompt', the second because it is
  // 'confirm' without the risk being acknowledged.
  await send(reveal, enterPin, reveal);
  expect(repository.fetchSeed).not.toHaveBeenCalled();
  await send(acceptRisk, reveal);
  expect(bloc.state).toMatchObject({ status: 'revealed', seedWords: ['zoo', 'zoo', 'wrong'] });
  await send(new ViewSeedCleared());
  expect(bloc.state).toMatchObject({ status: 'prompt', confirmed: false, seedWords: [] });
});

test('what arrives after the screen has gone is dropped', async () => {
  await send(enterPin, acceptRisk);
  // Held back by hand, so that the screen can be cleared while the status is 'revealing' and the
  // secrets come only afterwards.
  const late = Promise.withResolvers<Awaited<ReturnType<ViewSeedRepository['fetchSeed']>>>();
  repository.fetchSeed.mockReturnValueOnce(late.promise);
  bloc.add(reveal);
  await send(new ViewSeedCleared());
  late.resolve(ok(secrets));
  await late.promise;
  expect(bloc.state).toMatchObject({ status: 'prompt', seedWords: [] });
});

test('a refused PIN says why and how long to wait; refused biometrics say nothing', async () => {
  repository.reauthenticate.mockResolvedValueOnce(fail(new AuthFailure('Incorrect PIN.', 5_000)));
  await send(enterPin);
  expect(bloc.state).toMatchObject({ status: 'prompt', errorMessage: 'Incorrect PIN.' });
  expect(bloc.state.pinCooldown).toBeInstanceOf(PinCooldown);

  // This failure is an expected one, so its words are dropped and only the flag for biometrics
  // remains.
  repository.reauthenticate.mockResolvedValueOnce(fail(new AuthFailure('Cancelled.')));
  await send(new ViewSeedReauthWithBiometrics());
  expect(bloc.state).toMatchObject({ status: 'prompt', biometricFailed: true, errorMessage: null });
});

test('an unexpected error leads back a step', async () => {
  repository.reauthenticate.mockRejectedValueOnce(new Error('disk'));
  await send(enterPin);
  expect(bloc.state).toMatchObject({ status: 'prompt', errorMessage: somethingWrong });
  // A thrown error ends in the general message, while a returned failure further down keeps its
  // own words. The acknowledgement survives both, which is why the last reveal needs no new one.
  repository.fetchSeed.mockRejectedValueOnce(new Error('disk'));
  await send(enterPin, acceptRisk, reveal);
  expect(bloc.state).toMatchObject({ status: 'confirm', confirmed: true, errorMessage: somethingWrong });
  repository.fetchSeed.mockResolvedValueOnce(fail(new WalletRefusedFailure('No wallet.')));
  await send(reveal);
  expect(bloc.state).toMatchObject({ status: 'confirm', errorMessage: 'No wallet.' });
});

test('a wallet without secrets says so', async () => {
  // Handed over as available, yet with neither phrase nor keys in it, which must end like a
  // refusal to show anything.
  repository.fetchSeed.mockResolvedValueOnce(ok(WalletSecrets.available(new WalletKeyMaterial())));
  await send(enterPin, acceptRisk, reveal);
  expect(bloc.state.status).toBe('withheld');
});

test('the phrase counts as backed up once, as soon as that could be recorded', async () => {
  // The copy event comes while there is no phrase in the state, so it must not count.
  await send(new ViewSeedPhraseCopied(), enterPin, acceptRisk, reveal);
  expect(onPhraseShown).not.toHaveBeenCalled();
  onPhraseShown.mockRejectedValueOnce(new Error('disk'));
  await send(showPhrase);
  // Gives the rejected report time to reach the handler that permits another try.
  await Promise.resolve();
  // This one masks the phrase again, and masking reports nothing: the count stays at 1.
  await send(showPhrase);
  expect(onPhraseShown).toHaveBeenCalledTimes(1);
  // The copy is the second try and succeeds. Showing and copying once more then add nothing, so
  // the count ends at 2.
  await send(new ViewSeedPhraseCopied(), showPhrase, new ViewSeedPhraseCopied());
  expect(onPhraseShown).toHaveBeenCalledTimes(2);
});
