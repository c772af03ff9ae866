// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { UnfinishedPaymentStore } from '#/core/payments/unfinished_payment_store';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { ActiveWalletStore, activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { failedWalletSwitchesToken } from '#/core/session/failed_wallet_switch';
import { PendingSwitch } from '#/core/session/pending_switch';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { BroadcastStream } from '#/toolkit/stream';
import { initShellServices } from '../injection_container';
import { AppShell } from './app_shell';

const { zano, monero, bitcoin, ethereum } = CoinType;
let session: WalletSessionManager;
let router: Router;

// Each test starts with services of its own. The locator, the registry and the active wallet store
// share one set of preferences, so what a test writes there is what the shell reads.
beforeEach(() => {
  session = new WalletSessionManager();
  const preferences = new FakePreferences();
  sl.registerSingleton(walletSessionManagerToken, session);
  sl.registerSingleton(preferencesToken, preferences);
  sl.registerSingleton(snackBarsToken, new SnackBars());
  // The tests emit failures on this stream by hand, in place of a real switch that goes wrong.
  sl.registerSingleton(failedWalletSwitchesToken, new BroadcastStream());
  sl.registerSingleton(
    activeWalletStoreToken,
    new ActiveWalletStore(preferences, new WalletRegistry(preferences)),
  );
  // Has to come before the first render, because `AppShell` gets the home menu's visibility from
  // the locator while it renders.
  initShellServices();

  // The pages stay empty, since the tests look at the location, the tab bar and the snack bars,
  // not at what a page holds.
  const page = (path: string) => ({ path, name: path, build: () => null });
  // The branches stand in the order of the numbers in `Branch`: home 0, network 1, browser 2. In
  // another order a rescue would select the wrong page.
  router = new Router({
    routes: [
      {
        name: 'shell',
        branches: [page('/'), page('/network'), page('/browser')],
        buildFrame: (frame) => <AppShell {...frame} />,
      },
      page('/send'),
      page('/history'),
      page('/unlock'),
    ],
    buildError: () => null,
  });
});
// Unmounting comes first, so that the effects give up their listeners while the services still
// exist. The snack bars are cleared before the reset because they are looked up in the locator.
afterEach(() => {
  cleanup();
  sl.get(snackBarsToken).clear();
  sl.reset();
});

/**
 * The id depends on the coin alone: opening zano twice gives `zano_1` both times, which is the
 * same wallet in a new session.
 */
const open = (coin: CoinType) => session.begin(`${coin.name}_1`, FakeLifecycleWallet.opened(coin));
/**
 * The ending `_2` keeps the id of the pending wallet apart from the one that `open` gives to the
 * same coin.
 */
const switchTo = (coin: CoinType) =>
  session.beginPendingSwitch(new PendingSwitch({ walletId: `${coin.name}_2`, coin }));

async function show(location: string) {
  router.go(location);
  render(
    <RouterContext value={router}>
      <RootView />
    </RouterContext>,
  );
  await act(async () => {});
}

/** Runs the change and lets the frame after it pass. */
async function change(run: () => void) {
  // `useRescue` waits for a timer of 0 ms before it selects another branch. Without the 10 ms here
  // the checks would run before that and see the old place.
  await act(async () => {
    run();
    await new Promise((resolve) => setTimeout(resolve, 10));
  });
}
const place = () => `${router.location.value}`;
/**
 * Describes the tabs in their order on screen, with " off" after a disabled one: during a switch
 * the browser tab reads "Browser off".
 */
const tabs = () =>
  screen
    .getAllByRole<HTMLButtonElement>('button')
    .map((tab) => `${tab.getAttribute('aria-label')}${tab.disabled ? ' off' : ''}`);

// Each row names the case, the place at the start, the change, the place after it and the tabs
// that are left. When the wallet is cleared on "/", for example, the coin is null, so
// `rescueFrom(0)` gives 1 and the shell moves to "/network".
test.each<[string, string, () => void, string, string[]]>([
  ['no wallet is left', '/', () => session.clear(), '/network', ['Home off', 'Network']],
  ['a wallet without a browser opens', '/browser', () => open(bitcoin), '/', ['Home', 'Network']],
  ['a switch begins', '/browser', () => switchTo(zano), '/', ['Home', 'Network', 'Browser off']],
  [
    'a wallet with a browser opens',
    '/browser',
    () => open(ethereum),
    '/browser',
    ['Home', 'Network', 'Browser'],
  ],
])('when %s only places that make sense are left', async (_, before, run, after, buttons) => {
  open(zano);
  await show(before);
  // Makes sure that the browser was there and enabled before the change, so that its loss can be
  // put down to the change.
  expect(tabs()).toEqual(['Home', 'Network', 'Browser']);
  await change(run);
  expect([place(), tabs()]).toEqual([after, buttons]);
});

// The rescue asks whether the shell's route is on top when its timer fires, and "/send" covers it
// then. Going back changes nothing in the session, so no later rescue follows either.
test('under another page nothing moves', async () => {
  open(zano);
  await show('/browser');
  await change(() => void router.push('/send'));
  await change(() => open(monero));
  await change(() => router.pop());
  expect(place()).toBe('/browser');
});

test('a failed switch offers another try only where no wallet is open', async () => {
  open(zano);
  await show('/');
  const bars = sl.get(snackBarsToken);
  const failure = { walletId: 'monero_1', message: "Couldn't open that wallet." };
  const fail = () => change(() => sl.get(failedWalletSwitchesToken).emit(failure));
  // Zano is still open, so the message comes without a button.
  await fail();
  expect(bars.current).toMatchObject({ message: failure.message });
  expect(bars.current?.action).toBeUndefined();

  await change(() => session.clear());
  // Removes the first message, so that the action pressed below can only belong to the second
  // failure.
  bars.clear();
  await fail();
  // With a switch pending, a press on the action must do nothing. The place is "/network" by now
  // because clearing the session moved the shell away from home.
  switchTo(zano);
  await change(() => bars.current?.action?.onPressed());
  expect(place()).toBe('/network');
  // Nothing is pending and no wallet is open any more, so the same action now stores `monero_1` as
  // the active wallet and goes on to "/unlock".
  session.endPendingSwitch('zano_2');
  await change(() => bars.current?.action?.onPressed());
  expect([place(), sl.get(activeWalletStoreToken).activeWalletId]).toEqual(['/unlock', 'monero_1']);
});

test('a payment that was cut short is told of once, when its wallet opens again', async () => {
  const payments = new UnfinishedPaymentStore(sl.get(preferencesToken));
  const bars = sl.get(snackBarsToken);
  open(zano);
  await show('/');
  await payments.begin('zano_1');
  // The session goes on here with the payment under way. If this used up the record, the notice
  // expected below, after zano opens again, would be missing.
  await change(() => session.beginDeleting('other'));
  await change(() => open(monero));
  expect(bars.current).toBeNull();
  await change(() => open(zano));
  expect(bars.current?.message).toContain('whether it went through');
  await change(() => bars.current?.action?.onPressed());
  expect(place()).toBe('/history');
  bars.clear();
  // The notice before has taken the record out of the store, so one more session of the same
  // wallet finds nothing to tell.
  await change(() => open(zano));
  expect(bars.current).toBeNull();
});

test.each<[string, () => void, isLeaving: boolean]>([
  ['goes when its wallet closes', () => session.clear(), true],
  ['goes when another wallet opens', () => open(monero), true],
  [
    'stays while its wallet opens anew',
    () => {
      // The pending switch has to be there before the session is cleared: the notice is kept
      // because its wallet's id equals the pending one while no wallet is open.
      session.beginPendingSwitch(new PendingSwitch({ walletId: 'zano_1', coin: zano }));
      session.clearForSwitch();
      open(zano);
    },
    false,
  ],
])('the notice of a payment that was cut short %s', async (_, run, isLeaving) => {
  // Recorded before the shell is rendered, so the notice comes from the first look on mounting and
  // not from a change of the session.
  await new UnfinishedPaymentStore(sl.get(preferencesToken)).begin('zano_1');
  open(zano);
  await show('/');
  const bars = sl.get(snackBarsToken);
  expect(bars.current).not.toBeNull();
  await change(run);
  expect(bars.isLeaving).toBe(isLeaving);
});

/**
 * Counts its taps in its own state. A count back at 0 shows that React mounted a new screen
 * instead of keeping the old one.
 */
function Screen({ name }: { name: string }) {
  const [taps, setTaps] = useState(0);
  return (
    <button type="button" onClick={() => setTaps(taps + 1)}>
      {name} {taps}
    </button>
  );
}

test('a screen of the open wallet begins anew with each session', async () => {
  const { container } = render(
    <ActiveSessionScope
      builder={(walletId) => <Screen name={walletId} />}
      noWalletBuilder={() => 'none'}
      pendingBuilder={({ walletId }) => <Screen name={`opening ${walletId}`} />}
    />,
  );
  const tap = () => fireEvent.click(screen.getByRole('button'));
  expect(container.textContent).toBe('none');
  await change(() => open(zano));
  tap();
  expect(container.textContent).toBe('zano_1 1');
  // The wallet's id is the same as before, so the id alone can't be what tells the two screens
  // apart.
  await change(() => open(zano));
  expect(container.textContent).toBe('zano_1 0');
  await change(() => switchTo(monero));
  tap();
  expect(container.textContent).toBe('opening monero_2 1');
  // One pending switch follows another, and the screen for the second must not take over the tap
  // made on the first.
  await change(() => switchTo(bitcoin));
  expect(container.textContent).toBe('opening bitcoin_2 0');
  await change(() => session.clear());
  expect(container.textContent).toBe('none');
});
