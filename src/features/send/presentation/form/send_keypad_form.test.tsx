// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses, sampleContact } from '#/core/contacts/testing/sample_contacts';
import { ConnectivityMonitor, connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { ActiveProfile, activeProfileToken } from '#/core/profile/active_profile';
import { ProfilePaths, profilePathsToken } from '#/core/profile/profile_paths';
import { ProfilePreferences, profilePreferencesToken } from '#/core/profile/profile_preferences';
import { nodeMonitorToken } from '#/core/session/node_monitor';
import { PendingSendTarget, pendingSendTargetToken } from '#/core/session/pending_send_target';
import { newNodeMonitor } from '#/core/session/testing/new_node_monitor';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { RestoredData, restoredDataToken } from '#/core/storage/restored_data';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { initContactsDependencies } from '#/features/contacts/injection_container';
import { contactsCubitToken } from '#/features/contacts/presentation/contacts_cubit';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { SnackBars, snackBarExitMs, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { newSend } from '../../testing/new_send';
import type { SendBloc } from '../send_bloc';
import { SendDenominationChanged, SendStarted } from '../send_event';
import { sendFormSheets } from './send_form_sheets';
import { SendKeypadForm, type SendKeypadFormProps } from './send_keypad_form';
import type { SendPrivatePay } from './send_private_pay';

const { bitcoin, zano } = CoinType;

let device: FakeDevice;
let router: Router;
let send: SendBloc;
/**
 * The aliases that the current send can look up. A test puts in an address for one that is found,
 * or an error for a lookup that fails.
 */
let knownAliases: ReturnType<typeof newSend>['aliases'];

// Registers new instances for each test, so no clipboard, contact or pending target is carried
// over. The paths and preferences are built from the profile and the device, which therefore come
// first.
beforeEach(() => {
  // Delays in the lookups, sheets and snack bars pass only when a test waits for them.
  vi.useFakeTimers();
  device = createFakeDevice();
  const profile = new ActiveProfile();
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(activeProfileToken, profile);
  sl.registerSingleton(profilePathsToken, new ProfilePaths(profile, device));
  const preferences = new ProfilePreferences(device.preferences, () => profile.id);
  sl.registerSingleton(profilePreferencesToken, preferences);
  sl.registerSingleton(restoredDataToken, new RestoredData());
  sl.registerSingleton(snackBarsToken, new SnackBars());
  sl.registerSingleton(pendingSendTargetToken, new PendingSendTarget());
  sl.registerSingleton(connectivityMonitorToken, new ConnectivityMonitor(device.connectivity));
  sl.registerSingleton(walletSessionManagerToken, new WalletSessionManager());
  initContactsDependencies();
});
// Unmounts before the registrations are removed, so that nothing on the screen is left without
// them.
afterEach(() => {
  cleanup();
  sl.reset();
  vi.useRealTimers();
});

/**
 * Starts a send with a synced wallet and shows it in a router. The balance is 10^18 of the
 * smallest unit, which for 8 decimals is 10^10 coins, and the price is 10 dollars, so neither is
 * missing when an amount is entered.
 */
async function open(coin: CoinType, privatePay?: SendPrivatePay): Promise<void> {
  const { aliases, open, sessions, usdPrices, wallet } = newSend(coin);
  // The monitor is registered here and not before each test, as it needs the sessions that come
  // with the new send.
  sl.registerSingleton(nodeMonitorToken, newNodeMonitor(sessions));
  knownAliases = aliases;
  usdPrices.set(nativeAsset(coin).id, 10);
  wallet.setBalance(10n ** 18n);
  wallet.emit(SyncedSyncStatus.instance);
  send = open();
  send.add(new SendStarted());
  await wait(0);
  router = new Router({
    routes: [
      { path: '/', name: 'home', build: () => null },
      { path: '/send', name: 'send', build: () => <Form privatePay={privatePay} /> },
    ],
    buildError: () => null,
  });
  // A home page lies beneath the form, so that going back has somewhere to lead.
  router.go('/');
  void router.push('/send');
  render(
    <RouterContext value={router}>
      <RootView />
    </RouterContext>,
  );
  await wait(0);
}

/**
 * Reads the bloc as the real screen would, so an event added by a test or by the form is drawn
 * again.
 */
function Form({ privatePay }: Pick<SendKeypadFormProps, 'privatePay'>) {
  return (
    <SendKeypadForm
      state={useBlocState(send, (state) => state)}
      add={(event) => send.add(event)}
      scan={async () => null}
      sheets={sendFormSheets(router, send)}
      privatePay={privatePay}
    />
  );
}

/**
 * Moves the fake clock and lets promises settle, with React's updates applied at the end. With 0
 * it runs just what is already due.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const view = (key: string) => document.querySelector<HTMLElement>(`[data-key="${key}"]`);
async function tap(key: string): Promise<void> {
  // Fails with the name of the missing view, which says more than a click on null.
  fireEvent.click(view(key) ?? expect.fail(`no ${key}`));
  await wait(0);
}
const figure = () => view('send_amount_figure')?.textContent;
/**
 * The field is in the document only while the recipient is being typed.
 */
const isTyping = () => view('send_destination') !== null;

/**
 * Needs an empty recipient, since the row offers "Paste" only then.
 */
async function paste(text: string): Promise<void> {
  device.clipboard.text = text;
  fireEvent.click(screen.getByRole('button', { name: 'Paste' }));
  await wait(0);
}

describe('the amount', () => {
  test('takes as many decimals as its unit has', async () => {
    await open(bitcoin);
    const type = async (...keys: readonly (number | string)[]) => {
      for (const key of keys) {
        await tap(`keypad_${key}`);
      }
    };
    // Nine decimals are typed and the ninth, the last 4, is dropped, as bitcoin has eight.
    await type(1, 2, 3, 4, 'dot', 5, 6, 7, 8, 9, 1, 2, 3, 4);
    expect(figure()).toBe('1,234.56789123 BTC');
    // The 13 deletions are for "1234.56789123": four digits, the point and eight decimals. The
    // grouping comma is only shown and takes no deletion.
    await type(...Array.from({ length: 13 }, () => 'del'));
    expect(figure()).toBe('0 BTC');
    act(() => send.add(new SendDenominationChanged({ denomination: 'fiat' })));
    // A point typed first gets a zero before it, and the 9 is dropped as a third decimal of a
    // dollar amount.
    await type('dot', 2, 5, 9);
    expect(figure()).toBe('$0.25');
  });

  test.each([
    ['1,234.50', '1,234.50 BTC'],
    ['0,05 BTC', '0.05 BTC'],
    ['12 or 13', '7 BTC'],
  ])('is pasted while it is held: "%s" becomes %s', async (text, expected) => {
    await open(bitcoin);
    // The 7 shows which of the two happened: a readable amount takes its place, while "12 or 13"
    // is no single amount and leaves it.
    await tap('keypad_7');
    device.clipboard.text = text;
    // The pointer goes down and is not released. After 500 milliseconds that counts as holding.
    fireEvent.pointerDown(view('send_amount_figure') ?? document.body, { isPrimary: true, button: 0 });
    await wait(500);
    expect(figure()).toBe(expected);
  });
});

describe('the recipient', () => {
  const address = sampleAddresses.zano;

  test.each([
    ['an alias', ' @alice ', { destination: '@alice' }],
    ['an address', ` ${address}\n`, { destination: address }],
    [
      'a request',
      `zano:action=send&address=${address}&amount=2.5`,
      { destination: address, amountInput: '2.5' },
    ],
  ])('is pasted: %s', async (_, text, expected) => {
    await open(zano);
    await paste(text);
    expect(send.state).toMatchObject(expected);
  });

  // The codes are refused in different places. The one for monero has an address and is accepted
  // as a request, and its message, which names the Zano wallet, comes back through a notice in the
  // state.
  test.each([
    [`wc:${'ab'.repeat(32)}@2`, 'This is a WalletConnect code for connecting a dApp, not an address.'],
    ['zcash:u1q?amount=x', 'This payment request is malformed. Ask the recipient for a new one.'],
    ['litecoin:3P14?amount=5', "This code is for another network or app, so it can't be paid from here."],
    ['monero:44AF?tx_amount=1', "That payment request isn't for your Zano wallet. Switch wallets to pay it."],
  ])('stays what it was when "%s" is pasted', async (text, message) => {
    await open(zano);
    // Puts another message on the screen first, so the test also shows that a later one replaces
    // it once the first has left.
    await paste('bitcoin:bc1q?amount=x');
    await paste(text);
    await wait(snackBarExitMs);
    // The notice is null again because showing it was reported back.
    expect(send.state).toMatchObject({ destination: '', requestNotice: null });
    expect(sl.get(snackBarsToken).current?.message).toBe(message);
  });

  test('comes from another screen, once', async () => {
    const pending = sl.get(pendingSendTargetToken);
    // Set before the form exists, so it is taken when the form first appears.
    pending.set(address, zano, { amount: '3' });
    await open(zano);
    expect(send.state).toMatchObject({ destination: address, amountInput: '3' });
    fireEvent.click(screen.getByRole('button', { name: 'Clear recipient' }));
    // An empty address still wakes the listener but is ignored. If the first target were given out
    // a second time, the destination would be filled again here.
    act(() => pending.set('', zano));
    expect(send.state.destination).toBe('');
    // This one arrives while the form is open, and without a coin.
    act(() => pending.set('@bob', null));
    expect(send.state.destination).toBe('@bob');
  });

  test.each([
    [
      'the field is left',
      async () => void fireEvent.keyDown(view('send_destination') ?? document.body, { key: 'Enter' }),
    ],
    [
      'the network is back',
      async () => {
        device.connectivity.change('none');
        // The connection stays away for two seconds before it returns, so that the loss and the
        // return are two separate changes.
        await wait(2000);
        device.connectivity.change('wifi');
      },
    ],
    ['a while has passed', () => wait(10_000)],
  ])('whose alias could not be looked up is looked up again when %s', async (_, act) => {
    await open(zano);
    knownAliases.set('alice', new Error('offline'));
    await tap('send_recipient_row');
    fireEvent.change(view('send_destination') ?? document.body, { target: { value: '@alice' } });
    // Enough time for the typed alias to be looked up and to fail.
    await wait(350);
    expect(send.state.aliasMessage).toBe('Could not reach the network.');
    // The alias can be found from here on, but nothing has asked for it yet. The next step is what
    // has to start the second lookup.
    knownAliases.set('alice', address);
    // This is the action from the table, which hides the testing library's function of the same
    // name.
    await act();
    await wait(400);
    expect(send.state).toMatchObject({ aliasStatus: 'resolved', resolvedAliasAddress: address });
  });

  test('is a contact that was found by a part of its name, and shows as such', async () => {
    const book = sl.get(contactsCubitToken);
    await book.add(sampleContact(zano, { name: 'Alice' }));
    // Matches the typed letters too, but belongs to another coin and must not be offered.
    await book.add(sampleContact(bitcoin, { name: 'Alicia' }));
    await open(zano);
    await tap('send_recipient_row');
    // The space in front and the mixed case must not keep the contact from being found.
    fireEvent.change(view('send_destination') ?? document.body, { target: { value: ' aLi' } });
    expect(screen.queryByText('Alicia')).toBeNull();
    const field = view('send_destination') ?? expect.fail();
    // fireEvent returns false when the handler has prevented the default.
    const isFree = fireEvent.keyDown(field, { key: 'ArrowDown' });
    expect(isFree).toBe(false); // The browser would scroll the list.
    // The arrow has moved the focus into the list, and the letter is sent to whatever has it now.
    fireEvent.keyDown(document.activeElement ?? expect.fail(), { key: 'c' });
    expect(document.activeElement).toBe(field); // Who types on finds others.
    fireEvent.keyDown(field, { key: 'ArrowDown' });
    const chosen = document.activeElement ?? expect.fail();
    expect(chosen.textContent).toContain('Alice');
    fireEvent.click(chosen);
    expect(isTyping()).toBe(false);
    // The address is stored, not the name. The row shows "Alice" because it finds the contact
    // again by that address.
    expect(send.state.destination).toBe(address);
    expect(view('send_recipient_row')?.textContent).toContain('Alice');
  });

  test.each([
    [
      'Enter',
      async () => void fireEvent.keyDown(view('send_destination') ?? document.body, { key: 'Enter' }),
    ],
    ['a system back', async () => void router.maybePop()],
    [
      'a keyboard that goes away',
      async () => {
        // The keyboard has to be up before it can go away, so the height is 300 first and then 0.
        for (const keyboardHeight of [300, 0]) {
          device.viewMetrics.value = { ...device.viewMetrics.value, keyboardHeight };
        }
      },
    ],
  ])('is left by %s', async (_, leave) => {
    await open(zano);
    await tap('send_recipient_row');
    expect(isTyping()).toBe(true);
    await act(leave);
    expect(isTyping()).toBe(false);
    expect(view('keypad_1')).toBeTruthy();
    // Whichever way the typing ended, one step back now leaves the form. A leftover entry for the
    // typing would use up that step and keep the path at "/send".
    act(() => void router.maybePop());
    expect(router.location.value?.path).toBe('/');
  });
});

test('a sheet tells what was chosen, and goes with its wallet', async () => {
  await open(bitcoin);
  await tap('send_fee');
  await tap('send_fee_fast');
  expect(send.state.feeSpeed).toBe('fast');
  // Lets the first sheet finish closing, so that what is found next belongs to the second.
  await wait(500);
  await tap('send_fee');
  expect(view('send_fee_fast')).toBeTruthy();
  // Closing the bloc has to take the open sheet with it, without a choice being made.
  act(() => send.close());
  await wait(500);
  expect(view('send_fee_fast')).toBeNull();
});

test('what Private Pay can pay goes there, however it was entered', async () => {
  const link = 'monero:44AF?tx_amount=1';
  // Takes monero requests and refuses the others, judging by the coin in the parsed request.
  const handOver = vi.fn<SendPrivatePay['handOver']>(({ coin }) => coin === CoinType.monero);
  await open(zano, {
    buildSwitch: () => null,
    turnOn: () => {},
    canPay: (text) => text.trim() === link,
    handOver,
  });
  await paste(link);
  await tap('send_recipient_row');
  // The space at the end is trimmed before the text is handed over, so the second call gets the
  // plain link.
  fireEvent.change(view('send_destination') ?? document.body, { target: { value: `${link} ` } });
  // Arrives from another screen while the form is open, which makes it the third way in.
  act(() => sl.get(pendingSendTargetToken).set('44AF', CoinType.monero));
  // Pasted and pending requests are handed over with their address as the text, a typed one with
  // the whole link.
  expect(handOver.mock.calls.map(([request, text]) => [request.address, text])).toEqual([
    ['44AF', '44AF'],
    ['44AF', link],
    ['44AF', '44AF'],
  ]);
  expect(isTyping()).toBe(false);
  // The request never reached the send state: there is no destination and no notice about a wrong
  // network.
  expect(send.state).toMatchObject({ destination: '', requestNotice: null });
});
