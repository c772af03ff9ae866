// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { AppLockedFailure } from '#/core/lifecycle/app_locked_failure';
import { WalletRefusedFailure } from '#/core/lifecycle/wallet_refused_failure';
import { AppRoutes } from '#/core/navigation/app_routes';
import { BiometricPreference, biometricPreferenceToken } from '#/core/profile/biometric_preference';
import { ProfileVault } from '#/core/profile/profile_vault';
import { BiometricAuth, biometricAuthToken } from '#/core/security/biometric_auth';
import { PinHasher } from '#/core/security/pin_hasher';
import { SecureStorage } from '#/core/storage/secure_storage';
import { rejectionMs } from '#/design_system/pin/pin_entry';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { inPlaceStyle } from '#/toolkit/navigation/page_style';
import { RootView } from '#/toolkit/navigation/root_view';
import { RouteLocation } from '#/toolkit/navigation/route_location';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { cloudBackupOfferToken } from './cloud_backup_offer';
import { CreateWalletBloc, createWalletBlocToken } from './create_wallet_bloc';
import CreateWalletPage from './create_wallet_page';
import { RestoreWalletBloc, restoreWalletBlocToken } from './restore_wallet_bloc';
import RestoreWalletPage from './restore_wallet_page';

/**
 * The blocs read this through hasAppPin when they ask, so a test sets it before it opens the page.
 */
let hasPin: boolean;
/** What making the wallet ends with. */
let making: PromiseWithResolvers<Result<string>>;
let makings: number;
/**
 * The spy on the preference's enable; it resolves to true unless a test gives it another answer.
 */
let enable: ReturnType<typeof vi.fn<() => Promise<boolean>>>;
let router: Router;

beforeEach(() => {
  hasPin = false;
  making = Promise.withResolvers();
  makings = 0;
  const device = createFakeDevice();
  device.channels.methods.set('doz.iredarezavovi.ziv/sensitive_capture', {
    acquire: () => ({ revision: 1, captured: false, protected: true }),
    release: () => null,
  });
  const auth = new BiometricAuth(device.localAuth);
  const storage = new SecureStorage(device);
  const vault = ProfileVault.standalone(new PinHasher(), storage);
  const preference = new BiometricPreference(auth, storage, vault);
  // The preference is a real one over the fake device, but both calls that BiometricOffer makes
  // are stubbed, so by default the biometric step succeeds without a prompt.
  vi.spyOn(preference, 'isAvailable').mockResolvedValue(true);
  enable = vi.spyOn(preference, 'enable').mockResolvedValue(true);
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(snackBarsToken, new SnackBars());
  sl.registerSingleton(biometricAuthToken, auth);
  sl.registerSingleton(biometricPreferenceToken, preference);
  // Both blocs make their wallet through this function. It counts the call and hands out the
  // promise that is current at that moment, which stays pending until finish resolves it.
  const make = () => {
    makings += 1;
    return making.promise;
  };
  const common = (coin: CoinType) => ({
    identity: { coin, walletId: 'a', displayName: 'A', createdAt: 1 },
    hasAppPin: async () => hasPin,
  });
  sl.registerFactory(
    createWalletBlocToken,
    (coin) =>
      new CreateWalletBloc({
        ...common(coin),
        createWallet: { call: make },
        pinHasher: { prepare: () => {}, forgetPrepared: () => {} },
      }),
  );
  sl.registerFactory(
    restoreWalletBlocToken,
    (coin) =>
      new RestoreWalletBloc({
        ...common(coin),
        restoreWallet: {
          // Restoring has no value to give back, so a success becomes an empty ok() while a
          // failure passes through unchanged.
          call: async () => {
            const result = await make();
            return result.ok ? ok() : result;
          },
        },
      }),
  );
});
afterEach(async () => {
  // Unmounting comes first, so that the wait covers what the pages still have to close, and the
  // locator is emptied only after that.
  cleanup();
  await settle(); // State holders close a moment later.
  sl.reset();
});

/**
 * Waits 5 ms of real time inside act, so that pending promises can go on and React applies the
 * updates they cause before the next assertion.
 */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));

/** Opens the page above the wallet list. */
async function open(page: ReactNode, isOver = true): Promise<void> {
  // Only '/page' builds the page under test. The other routes just print their path, which is
  // enough for place() to tell where the flow has led.
  router = new Router({
    routes: ['/', '/unlock', '/wallets', '/page'].map((path) => ({
      path,
      name: path,
      build: () => (path === '/page' ? page : <p>{`at ${path}`}</p>),
      style: () => inPlaceStyle,
    })),
    buildError: () => null,
  });
  // With isOver false the router goes straight to '/page' and nothing lies below it. Otherwise the
  // page is pushed above '/wallets', so that there is something to go back to.
  router.go(isOver ? '/wallets' : '/page');
  render(
    <RouterContext value={router}>
      <RootView />
    </RouterContext>,
  );
  if (isOver) {
    act(() => void router.push('/page'));
  }
  await settle();
}
const place = () => `${router.location.value}`;

/**
 * Enters each PIN digit by digit on the window and settles after it, so the page has moved on
 * before the next PIN starts. Thus type('123456', '111111') is a first entry followed by a repeat
 * that differs.
 */
async function type(...pins: string[]): Promise<void> {
  for (const pin of pins) {
    for (const key of pin) {
      fireEvent.keyDown(window, { key });
    }
    await settle();
  }
}
/**
 * Throws when there is no button of that name, so each tap also checks that the button is on the
 * screen.
 */
async function tap(name: string): Promise<void> {
  fireEvent.click(screen.getByRole('button', { name }));
  await settle();
}
async function finish(result: Result<string>): Promise<void> {
  // The running attempt waits for the old promise, so that one is resolved before a new one
  // replaces it for a later try. The other way round, the new promise would be resolved and the
  // attempt would hang.
  making.resolve(result);
  making = Promise.withResolvers();
  await settle();
}

/**
 * inPlace travels in the location handed to the page; the router itself still stands at '/page'.
 */
const createPage = (inPlace = false) => (
  <CreateWalletPage location={new RouteLocation(AppRoutes.createFor(CoinType.monero, { inPlace }))} />
);
const restorePage = <RestoreWalletPage location={new RouteLocation(AppRoutes.restoreFor(CoinType.zano))} />;
/**
 * Looked up afresh at each call, because the form gives way to the PIN step and comes back later.
 */
const phraseField = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Recovery phrase' });

/** Up to the choice of the first PIN. */
const newcomers = [
  ['create', () => open(createPage())],
  [
    'restore',
    async () => {
      await open(restorePage);
      fireEvent.change(phraseField(), { target: { value: Array(25).fill('word').join(' ') } });
      await tap('Restore wallet');
    },
  ],
] as const;

test.each(newcomers)('%s: a new PIN is not blamed for the one before', async (_, begin) => {
  await begin();
  await type('123456', '111111');
  expect(screen.getByRole('status').textContent).toBe('PINs do not match');
  // Back leads to the first entry, so '222222' counts as a new PIN: the status must ask for its
  // repeat and no longer speak of a mismatch.
  await tap('Back');
  await type('222222');
  expect(screen.getByRole('status').textContent).toBe('Re-enter your PIN to confirm.');
});

test.each(newcomers)(
  '%s: when the app locks before the first wallet opens, it is unlocked next',
  async (_, begin) => {
    await begin();
    await type('123456', '123456');
    // The lock reaches the page only as the failed result of making the wallet.
    await finish(fail(new AppLockedFailure('Unlock it to continue.')));
    expect(place()).toBe('/unlock');
  },
);

test('back leads from the second entry of the PIN to the first, and from there to the wallets', async () => {
  await open(createPage());
  await type('123456');
  screen.getByText('Confirm your PIN');
  await tap('Back');
  screen.getByText('Set your PIN');
  await type('123456');
  // The router's own way back has to do the same as the button: from the second entry it returns
  // to the first and does not leave the page.
  act(() => void router.maybePop());
  screen.getByText('Set your PIN');
  await tap('Back');
  expect(place()).toBe('/wallets');

  // Now the page is opened with nothing below it. Back can't pop it, so it goes to the wallets,
  // with the coin in the query.
  cleanup();
  await open(createPage(), false);
  await tap('Back');
  expect(place()).toBe('/wallets?coin=monero');
});

test('while the wallet is made nothing leads away, and of the answers about biometrics the first counts', async () => {
  await open(createPage());
  await type('123456', '123456');
  // The wallet is still being made, as finish has not been called. Both ways out are tried: the
  // button is gone, and maybePop leaves the route as it is.
  expect(screen.queryByRole('button', { name: 'Back' })).toBeNull();
  act(() => void router.maybePop());
  expect(place()).toBe('/page');

  await finish(ok('secret words'));
  // Keeps enable pending, so that the second tap falls while the first answer is still being
  // carried out. BiometricOffer ignores that tap, so the page stays.
  const isConfirmed = Promise.withResolvers<boolean>();
  enable.mockReturnValue(isConfirmed.promise);
  await tap('Enable biometrics');
  await tap('Skip for now');
  expect(place()).toBe('/page');
  // Even false leads on to '/', since BiometricOffer waits for enable but does not look at its
  // answer.
  isConfirmed.resolve(false);
  await settle();
  expect(place()).toBe('/');
});

test('who wants biometrics on a device without any is told so', async () => {
  // Replaces the answer stubbed in the setup. BiometricOffer then shows a snack bar instead of
  // calling enable, and the flow still ends at '/'.
  vi.spyOn(sl.get(biometricPreferenceToken), 'isAvailable').mockResolvedValue(false);
  await open(createPage());
  await type('123456', '123456');
  await finish(ok('secret words'));
  await tap('Enable biometrics');
  expect(place()).toBe('/');
  expect(sl.get(snackBarsToken).current?.message).toContain('no fingerprint or face unlock');
});

test('what the user answers after the app has locked leads nowhere', async () => {
  await open(createPage());
  await type('123456', '123456');
  await finish(ok('secret words'));
  // The route change stands for the lock and happens while enable runs. When BiometricOffer then
  // calls onDone, '/wallets' must not be replaced by '/'.
  enable.mockImplementation(async () => {
    router.go('/wallets');
    return true;
  });
  await tap('Enable biometrics');
  expect(place()).toBe('/wallets');
});

test.each([true, false])(
  'the cloud backup is offered after biometrics when that is worthwhile: %s',
  async (is) => {
    const close = vi.fn();
    const build = (onDone: () => void) => (
      <button type="button" onClick={onDone}>
        Not now
      </button>
    );
    // The other tests register no offer, and there the flow goes from biometrics straight to '/'.
    sl.registerFactory(cloudBackupOfferToken, () => ({ check: async () => is, build, close }));
    await open(createPage());
    await type('123456', '123456');
    await finish(ok('secret words'));
    await tap('Skip for now');
    if (is) {
      expect(place()).toBe('/page');
      await tap('Not now');
    }
    expect(place()).toBe('/');
    // The offer has to be closed exactly once, whether it was shown or its check said no.
    expect(close).toHaveBeenCalledOnce();
  },
);

test('a further wallet is made over the page below; a failure says why and offers another try', async () => {
  hasPin = true;
  // With a PIN in the app there is no PIN step, so the making starts as soon as the page opens.
  await open(createPage(true));
  screen.getByText('Creating your wallet…');
  await finish(fail(new WalletRefusedFailure('A wallet is still opening.')));
  screen.getByText('A wallet is still opening.');
  await tap('Retry');
  await finish(ok('secret words'));
  // The refused attempt and the retry make two.
  expect([place(), makings]).toEqual(['/', 2]);
});

test('a phrase that turns out wrong after the PIN brings the form back as it was left', async () => {
  await open(restorePage);
  const phrase = Array(23).fill('word').join(' ');
  fireEvent.change(phraseField(), { target: { value: phrase } });
  // The alert comes without a call of finish, so it is the count of 23 words that fails and not
  // the faked restore. The second round shows that the form can be sent again and still keeps the
  // phrase.
  for (let tries = 1; tries <= 2; tries += 1) {
    await tap('Restore wallet');
    screen.getByText('Set your PIN');
    await type('123456', '123456');
    expect(screen.getByRole('alert').textContent).toContain('(you entered 23)');
    expect(phraseField().value).toBe(phrase);
  }

  // With 24 words the count no longer stops the restore, so the flow now waits for the result
  // given to finish.
  fireEvent.change(phraseField(), { target: { value: `${phrase} word` } });
  await tap('Restore wallet');
  await type('123456');
  // A mismatch does not discard the first PIN: only the repeat is entered again, and '123456'
  // still matches after two wrong tries.
  for (let tries = 1; tries <= 2; tries += 1) {
    await type('111111');
    expect(screen.getByRole('status').textContent).toBe('PINs do not match');
    // Waits until the rejection is over, with 10 ms to spare, before the next digits are typed.
    await act(() => new Promise((resolve) => setTimeout(resolve, rejectionMs + 10)));
  }
  await type('123456');
  // A failure's own text may quote the phrase, so the alert must show the fixed sentence instead.
  await finish(fail(new WalletFailure('the phrase, quoted')));
  expect(screen.getByRole('alert').textContent).toBe(
    'Wallet restore failed. Please check your recovery phrase and try again.',
  );
});

test('with a PIN in the app the phrase is all that is asked for', async () => {
  hasPin = true;
  await open(restorePage);
  const field = phraseField();
  fireEvent.change(field, { target: { value: Array(25).fill('word').join(' ') } });
  const passphrase = screen.getByLabelText('Seed passphrase (optional)', { selector: 'input' });
  act(() => passphrase.focus());
  for (const key of ['Escape', 'Enter']) {
    await act(async () => void fireEvent.keyDown(passphrase, { key })); // The first one leaves only the field.
  }
  // The disabled field shows that the restore has begun right from the form, without a PIN step.
  expect(field.hasAttribute('disabled')).toBe(true);
  // The button now bears the progress text. Tapping it must not start a second restore, so makings
  // is still 1 at the end.
  await tap('Restoring your wallet…');
  await finish(ok(''));
  expect([place(), makings]).toEqual(['/', 1]);
});
