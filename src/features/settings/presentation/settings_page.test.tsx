// @vitest-environment happy-dom

import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { StoreRegion } from '#/config/store_region';
import { CoinType } from '#/core/coins/coin_type';
import { WalletException } from '#/core/error/exceptions';
import { ok } from '#/core/error/result';
import { HapticsController, hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { StorageLosses, storageLossesToken } from '#/core/storage/storage_losses';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { BackupReminderStore } from '#/core/wallet_data/backup_reminder_store';
import { type DuressState, DuressStatus } from '#/features/duress/domain/duress_status';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { tap } from '#/toolkit/navigation/testing/tap';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { SettingsBloc, settingsBlocToken } from './settings_bloc';
import SettingsPage from './settings_page';

let device: FakeDevice;
let session: WalletSessionManager;
let snackBars: SnackBars;
let wallet: FakeLifecycleWallet;
/**
 * What the fake duress service answers. It is read anew at each status call, so a test can change
 * it between loads, or assign a promise to hold a load open.
 */
let duress: DuressState | Promise<DuressState>;
let router: Router;

beforeEach(async () => {
  device = createFakeDevice();
  session = new WalletSessionManager();
  snackBars = new SnackBars();
  duress = 'none';
  const { clock, preferences } = device;
  const losses = new StorageLosses();
  const registry = new WalletRegistry(preferences);
  // The registry needs this record before the session opens wallet 'a', as the bloc looks up its
  // name there.
  await registry.add({ id: 'a', coin: CoinType.zano, displayName: 'Savings', createdAt: 0 });
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(preferencesToken, preferences);
  sl.registerSingleton(walletSessionManagerToken, session);
  sl.registerSingleton(snackBarsToken, snackBars);
  sl.registerSingleton(storageLossesToken, losses);
  sl.registerSingleton(hapticsControllerToken, new HapticsController(preferences, device));
  // A factory builds a bloc on each request, so a wallet that is opened again does not get one
  // that was already closed.
  sl.registerFactory(
    settingsBlocToken,
    () =>
      new SettingsBloc({
        clock,
        registry,
        biometrics: { isEnabled: async () => false },
        activeWallet: new ActiveWalletStore(preferences, registry),
        backupReminder: new BackupReminderStore(preferences, clock),
        sharedNotes: { isEnabled: () => false },
        readCloudStatus: null,
        duress: { status: async () => DuressStatus.none.copyWith({ state: await duress }) },
        // With no decoys to restore, a duress state of 'none' leaves `duressHasDecoys` false,
        // which sends a tap on the row to the setup.
        restorableDecoys: async () => 0,
        renameWallet: { call: async () => ok() },
        deleteWallet: { call: async () => ok() },
        onLateFailure: () => {},
        losses,
      }),
  );
  openWallet();
  // The other pages draw nothing, because the tests look only at the path they lead to.
  const empty = () => null;
  router = showPages({
    '/': empty,
    '/network': empty,
    '/settings': () => <SettingsPage />,
    '/settings/security/duress/setup': empty,
    '/settings/security/duress': empty,
  });
  // The promise of `push` settles when the page closes, so it is discarded with `void`; waiting
  // for it here would hang the setup.
  await act(async () => void router.push('/settings'));
});
afterEach(async () => {
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  snackBars.clear();
  // Empties the locator, so that the next test registers its own fakes and shares none with this
  // one.
  sl.reset();
});

/**
 * Each opening makes a new fake wallet and keeps it in `wallet`, so that a failure set up by a
 * test hits the one that is open now.
 */
function openWallet(): void {
  wallet = FakeLifecycleWallet.opened(CoinType.zano);
  session.begin('a', wallet);
}

/**
 * The path on top of the router, read at the moment of the call.
 */
const place = () => router.location.value?.path;

test.each([
  [true, '/settings/security/duress', 'Duress modeOn'],
  [null, '/settings', 'Duress modeOff'],
])('a setup of the duress mode that ends with %s leads to %s', async (result, next, row) => {
  await tap('settings_duress');
  expect(place()).toBe('/settings/security/duress/setup');
  // Keeps the route of the setup, so that the test can close it with a result as the setup page
  // would.
  const setup = router.routes.at(-1);
  // Making decoys closes the wallet.
  await act(async () => session.clear());
  // Set before the wallet opens again, since the load that follows the opening reads it.
  duress = result ? 'on' : 'none';
  await act(async () => openWallet());
  // Here `openDuress` resumes: true reloads and goes on to the duress page, while null reloads and
  // stays on the settings.
  await act(async () => setup?.close(result));
  expect(place()).toBe(next);
  // `textContent` joins the title and the value of the row without a space, hence 'Duress modeOn'.
  expect(screen.getByTestId('settings_duress').textContent).toBe(row);
});

test('whoever taps before it is known that there are decoys is not led to their setup', async () => {
  // Held open by hand, so that the tap falls between the opening of the screen and the answer
  // about decoys.
  const state = Promise.withResolvers<DuressState>();
  duress = state.promise;
  await act(async () => session.clear());
  await act(async () => openWallet());
  // The ellipsis stands for a `duressOn` of null, which lasts until the first full load is
  // through.
  expect(screen.getByTestId('settings_duress').textContent).toBe('Duress mode…');
  await tap('settings_duress');
  expect(place()).toBe('/settings');
  // The earlier tap is kept, not lost: once the state is 'on' it leads to the duress page without
  // a second tap.
  await act(async () => state.resolve('on'));
  expect(place()).toBe('/settings/security/duress');
});

test('the page goes when its wallet is deleted, and stays when it is only closed', async () => {
  // Closing leaves no wallet being deleted, so one half of the condition for leaving is missing
  // and only the content of the page changes.
  await act(async () => session.clear());
  expect(place()).toBe('/settings');
  expect(screen.queryByTestId('settings_wallet_name')).toBeNull();
  await act(async () => openWallet());
  // Now the deletion is marked but 'a' is still open, so the other half is missing.
  await act(async () => session.beginDeleting('a'));
  expect(place()).toBe('/settings');
  // With the wallet closed and the deletion still marked, both halves hold and the listener goes
  // to the networks.
  await act(async () => session.clearForSwitch());
  expect(place()).toBe('/network');
});

test.each([
  ['that starts', null, '/', 'Rescanning the chain. Balance will update as it catches up'],
  ['that fails', new WalletException('busy'), '/settings', "Couldn't start the rescan. Try again."],
])('a rescan %s', async (_, error, next, message) => {
  if (error) {
    wallet.failNext('rescan', error);
  }
  await tap('settings_rescan');
  await tap('settings_rescan_confirm');
  // Path and message are compared as one pair, and repeatedly, because both follow from work that
  // goes on after the tap.
  await vi.waitFor(() => expect([place(), snackBars.current?.message]).toEqual([next, message]));
});

test('switching the haptics on can be felt', async () => {
  // Haptics start switched on, so the first tap turns them off and must leave no call; the second
  // turns them on and is felt itself.
  await tap('settings_haptics');
  expect(device.channels.calls).toEqual([]);
  await tap('settings_haptics');
  expect(device.channels.calls.map(({ value }) => value)).toEqual(['tap']);
});

test('legal pages open once there is a website', async () => {
  await tap('settings_terms');
  expect(snackBars.current?.message).toBe("Couldn't open the link");
  expect(device.links.opened).toEqual([]);
  // The host is looked up at the time of the tap, so loading the environment now is enough for the
  // page that is already open.
  await Env.load(async () => 'WEBSITE_HOST=wallet.example');
  await tap('settings_terms');
  expect(device.links.opened).toEqual(['https://wallet.example/terms']);
  // The environment outlives the test and `sl.reset()` does not touch it, so the host is taken out
  // again here.
  await Env.load(async () => '');
});

test('the seventh tap on the version offers the preview of another region', async () => {
  // Six taps leave the count one short of the seven that reveal the switch.
  for (let taps = 0; taps < 6; taps += 1) {
    await tap('settings_app_version');
  }
  expect(screen.queryByTestId('settings_uk_preview')).toBeNull();
  await tap('settings_app_version');
  await tap('settings_uk_preview');
  expect(StoreRegion.ukPreview(device.preferences)).toBe(true);
  await tap('settings_uk_preview');
  // Switching the preview off removes its key instead of storing false.
  expect(device.preferences.getKeys()).not.toContain('store_region_uk_preview_v1');
});
