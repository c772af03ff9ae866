// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { VuvuDidodiDur } from './app';
import { createAppRouter } from './app_router';
import { CoinType } from './core/coins/coin_type';
import { recoveryOpenApproved } from './core/lifecycle/open/recovery_open_approved';
import { deleteWalletToken } from './core/lifecycle/remove/delete_wallet';
import { activeProfileToken } from './core/profile/active_profile';
import { activeWalletStoreToken } from './core/registry/active_wallet_store';
import { walletRegistryToken } from './core/registry/wallet_registry';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { secureStorageToken } from './core/storage/secure_storage';
import { SyncedSyncStatus } from './core/wallet/sync_status';
import { FakeLifecycleWallet } from './core/wallet/testing/fake_lifecycle_wallet';
import { appLockControllerToken } from './features/unlock/domain/app_lock_controller';
import { init } from './injection_container';
import { initPageServices } from './page_services';
import { createFakeDevice, type FakeDevice } from './platform/fake_device';
import { sl } from './toolkit/locator';
import type { Router } from './toolkit/navigation/router';
import { showDialog } from './toolkit/overlays/show_dialog';
import { snackBarsToken } from './toolkit/overlays/snack_bars';

let device: FakeDevice;
let router: Router;
let wallet: FakeLifecycleWallet;
let screen: HTMLElement;

// The order matters: the services must be registered before anything is asked of the locator, and
// the PIN's hash is saved before the router starts at the splash page, which looks for a wallet to
// unlock. The session begins only after the first render, so the mounted page sees the wallet
// open.
beforeEach(async () => {
  device = createFakeDevice();
  await init(device);
  sl.registerOnce(initPageServices);
  await sl.get(secureStorageToken).savePinHash('primary', 'a hash');
  router = createAppRouter();
  screen = render(<VuvuDidodiDur router={router} />).container;
  wallet = FakeLifecycleWallet.opened(CoinType.zano);
  await act(async () => {
    sl.get(walletSessionManagerToken).begin('zano_1', wallet, { unlockedWith: 'pin' });
    router.go('/receive');
  });
});

// The page is unmounted first, so that its listeners are taken off while the services they belong
// to are still registered.
afterEach(() => {
  cleanup();
  sl.reset();
});

/**
 * The pattern minds capitals: "pauseSync", "resumeSync" and "close" are kept, but "syncNow" is
 * not. A test that looks for "syncNow" has to read the wallet's calls itself.
 */
const syncCalls = () => wallet.calls.flat().filter((call) => /Sync|close/.test(`${call}`));

/**
 * Time passes on the fake clock between the two moves, so no test really waits. Each move has its
 * own act, which lets the page finish its work on "paused" before the clock goes on.
 */
async function goAwayFor(seconds: number) {
  await act(async () => device.lifecycle.moveTo('paused'));
  device.clock.advance(seconds * 1000);
  await act(async () => device.lifecycle.moveTo('resumed'));
}

test('a short absence pauses the open wallet’s sync', async () => {
  // One second short of the 120 at which the app locks, so the wallet stays open and the route is
  // unchanged.
  await goAwayFor(119);
  expect(syncCalls()).toEqual(['pauseSync', 'resumeSync']);
  expect(`${router.location.value}`).toBe('/receive');
});

test('an app that is seen again beside another window goes on to sync', async () => {
  await act(async () => device.lifecycle.moveTo('paused'));
  // "inactive" straight after "paused" is enough to sync again; "resumed" need not come first.
  await act(async () => device.lifecycle.moveTo('inactive'));
  expect(syncCalls()).toEqual(['pauseSync', 'resumeSync']);
});

test('whoever comes back from another window finds what has just come in', async () => {
  const session = sl.get(walletSessionManagerToken);
  const bitcoin = FakeLifecycleWallet.opened(CoinType.bitcoin);
  // The wallet counts as synced before its session begins, so the return to the window has to ask
  // for a new sync rather than resume one.
  bitcoin.emit(SyncedSyncStatus.instance);
  await act(async () => {
    session.clear();
    session.begin('bitcoin_1', bitcoin, { unlockedWith: 'pin' });
    device.lifecycle.moveTo('inactive');
    device.lifecycle.moveTo('resumed');
  });
  expect(bitcoin.calls.flat()).toContain('syncNow');
});

test('after 120 seconds away only the lock can be seen', async () => {
  await act(async () => {
    // The dialog's promise is not awaited: nobody closes the dialog here, and the test would hang
    // on it.
    void showDialog(router, () => 'a phrase', { label: 'Seed' });
    sl.get(snackBarsToken).show('5 ZANO sent');
  });
  expect(screen.textContent).toContain('a phrase');
  await goAwayFor(120);
  // The sync is paused on leaving, and at the limit the wallet is closed instead of resumed.
  expect(syncCalls()).toEqual(['pauseSync', 'close']);
  expect(sl.get(walletSessionManagerToken).wallet).toBeNull();
  // The pattern is tied to the start of the text, so anything still drawn ahead of the lock would
  // fail it.
  expect(screen.textContent).toMatch(/^Welcome back/);
});

test('what was open is covered until it is known whether the app locks, and then until the lock is drawn', async () => {
  const { clock, lifecycle } = device;
  const isCovered = () => document.documentElement.hasAttribute('data-covered');
  const isCoveredIn = async (state: 'paused' | 'inactive' | 'resumed') => {
    let is = false;
    await act(async () => {
      lifecycle.moveTo(state);
      // Read inside the act, right after the move and before React has drawn what follows from it.
      // After the act the lock would be drawn already, and the moment in between could not be
      // seen.
      is = isCovered();
    });
    return is;
  };
  expect(await isCoveredIn('paused')).toBe(true);
  clock.advance(119_000);
  expect(await isCoveredIn('inactive')).toBe(false); // It is seen beside another window.
  // Leaving again covers the page anew, although the 119 seconds before it did not lock the app.
  expect(await isCoveredIn('paused')).toBe(true);
  clock.advance(120_000);
  // This time the limit is reached: the cover stays on at the return, because the lock is not
  // drawn yet at that moment.
  expect(await isCoveredIn('inactive')).toBe(true);
  expect(screen.textContent).toMatch(/^Welcome back/);
  await vi.waitFor(() => expect(isCovered()).toBe(false));
});

test('what was said of one profile is gone when another one opens', async () => {
  const snackBars = sl.get(snackBarsToken);
  await act(async () => sl.get(appLockControllerToken).lock());
  // Shown after the lock, since locking clears the messages itself. What removes this one can then
  // only be the change of profile below.
  await act(async () => void snackBars.show("Couldn't delete that wallet."));
  expect(screen.textContent).toContain("Couldn't delete");
  await act(async () => sl.get(activeProfileToken).publish());
  expect(screen.textContent).not.toContain("Couldn't delete");
  expect(snackBars.current).toBeNull();
});

test('a lock while the last wallet is being deleted asks for no PIN, as there is none any more', async () => {
  // Not awaited yet, so that the lock falls in the middle of the deletion.
  const deleting = sl.get(deleteWalletToken).call('zano_1');
  await act(async () => sl.get(appLockControllerToken).lock());
  expect(await act(() => deleting)).toEqual({ ok: true });
  await vi.waitFor(() => expect(`${router.location.value}`).toBe('/onboarding'));
});

test('a Zano wallet whose restore has not ended leads to onboarding, unless the user agreed to open it', async () => {
  await sl.get(walletRegistryToken).add({
    id: 'zano_1',
    coin: CoinType.zano,
    displayName: 'Zano Wallet',
    createdAt: 1,
    restorePending: true,
  });
  // The restore that has not ended counts for the active wallet, so the registry's entry alone
  // would not do: its id has to be stored as the active one too.
  await sl.get(activeWalletStoreToken).write('zano_1');
  await goAwayFor(120);
  expect(`${router.location.value}`).toBe('/onboarding');

  const unlock = () => act(async () => router.go('/unlock'));
  // The approval serves for one visit: the first way to "/unlock" stays there, and the second
  // leads to onboarding again.
  recoveryOpenApproved.set();
  await unlock();
  expect(`${router.location.value}`).toBe('/unlock');
  await unlock();
  expect(`${router.location.value}`).toBe('/onboarding');
});
