// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AliasResolution, type AliasService, aliasServiceToken } from '#/core/aliases/alias_service';
import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { contactsLocalDataSourceToken } from '#/core/contacts/contacts_local_data_source';
import { sampleAddresses, sampleContact } from '#/core/contacts/testing/sample_contacts';
import { ActiveProfile, activeProfileToken } from '#/core/profile/active_profile';
import { ProfilePaths, profilePathsToken } from '#/core/profile/profile_paths';
import { ProfilePreferences, profilePreferencesToken } from '#/core/profile/profile_preferences';
import { ActiveWalletStore, activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { PendingSendTarget, pendingSendTargetToken } from '#/core/session/pending_send_target';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { RestoredData, restoredDataToken } from '#/core/storage/restored_data';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { FileSystemError } from '#/platform/files/file_system';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { initContactsDependencies } from '../injection_container';
import { showContactPickerSheet } from './contact_picker_sheet';
import { contactsCubitToken } from './contacts_cubit';
import ContactsPage from './contacts_page';

const { zano, bitcoin, tron } = CoinType;

let device: FakeDevice;
let router: Router;
/**
 * Read at each lookup, so a test can switch it halfway: true makes any alias unknown, false makes
 * any alias resolve to the sample Zano address, whatever its name.
 */
let isAliasFree: boolean;

// The clock is faked before anything is built, so that timers started below obey `pass`. Each test
// gets its own device, and with it its own preferences and files.
beforeEach(() => {
  vi.useFakeTimers();
  isAliasFree = false;
  device = createFakeDevice();
  const activeProfile = new ActiveProfile();
  const registry = new WalletRegistry(device.preferences);
  // The only wallet is one for TRON. That is why the book opens on the TRON tab and offers to send
  // to TRON contacts alone.
  void registry.add({ id: 't', coin: tron, displayName: 'T', createdAt: 1 });
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(snackBarsToken, new SnackBars());
  sl.registerSingleton(activeProfileToken, activeProfile);
  sl.registerSingleton(profilePathsToken, new ProfilePaths(activeProfile, device));
  const preferences = new ProfilePreferences(device.preferences, () => activeProfile.id);
  sl.registerSingleton(profilePreferencesToken, preferences);
  sl.registerSingleton(restoredDataToken, new RestoredData());
  sl.registerSingleton(activeWalletStoreToken, new ActiveWalletStore(device.preferences, registry));
  sl.registerSingleton(pendingSendTargetToken, new PendingSendTarget());
  sl.registerSingleton(walletSessionManagerToken, new WalletSessionManager());
  // Only `resolveAlias` exists here. A test that reaches another method of the service fails with
  // a TypeError, because the cast below hides the gap from the compiler.
  const aliases: Partial<AliasService> = {
    resolveAlias: async () =>
      isAliasFree ? AliasResolution.notFound('Alias not found') : AliasResolution.found(sampleAddresses.zano),
  };
  sl.registerSingleton(aliasServiceToken, aliases as AliasService);
  initContactsDependencies();
  // The start page and the send page draw nothing: tests look at the router's location and routes,
  // not at what these pages show.
  router = showPages({ '/': () => null, '/contacts': () => <ContactsPage />, '/send': () => null });
});
// Pages are unmounted while the services they use are still registered. The locator is emptied
// last, so that the next test can register its own.
afterEach(async () => {
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  vi.useRealTimers();
  sl.reset();
});

/**
 * Goes through the cubit and not through the sheet. A refused contact fails the test here, before
 * it can confuse a later check.
 */
async function save(contact: Contact): Promise<void> {
  expect(await sl.get(contactsCubitToken).add(contact)).toMatchObject({ ok: true });
}

/**
 * Contacts are saved one after another and before the page is pushed, so the page finds them in
 * the cubit when it first renders.
 */
async function openBook(...contacts: Contact[]): Promise<void> {
  for (const contact of contacts) {
    await save(contact);
  }
  await act(async () => void router.push('/contacts'));
}

/**
 * Gives the first match only. With several contacts on the screen, keys such as `contact_send`
 * mean the topmost row. It searches anew at each call, since a render may replace the element.
 */
const view = (key: string) => document.querySelector<HTMLElement>(`[data-key="${key}"]`);
/**
 * The asynchronous `act` lets promise callbacks and renders that follow the click finish. A
 * missing element fails with its key in the message.
 */
const tap = (key: string) =>
  act(async () => {
    fireEvent.click(view(key) ?? expect.fail(`no ${key}`));
  });
/**
 * Replaces the whole value in a single change event and doesn't move the focus.
 */
const type = (key: string, value: string) =>
  act(async () => {
    fireEvent.change(view(key) ?? expect.fail(`no ${key}`), { target: { value } });
  });
/**
 * Moves the fake clock and runs the timers that fall due, along with the promise callbacks between
 * them. The time is in milliseconds.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * What the cubit holds, which is not proof of what the disk holds.
 */
const saved = () => sl.get(contactsCubitToken).state.contacts;

test('the book opens at the coin of the active wallet, whose contacts can be paid', async () => {
  await openBook(sampleContact(tron, { name: 'Tina' }), sampleContact(bitcoin, { name: 'Bob' }));
  expect(view('contacts_chain_tab_tron')?.getAttribute('aria-pressed')).toBe('true');
  // The count is of that chain alone: one of the two contacts is Bob's, so the tab reads 1.
  expect(view('contacts_chain_tab_bitcoin')?.textContent).toBe('Bitcoin 1');
  await tap('contact_send');
  expect(sl.get(pendingSendTargetToken).take()).toMatchObject({ address: sampleAddresses.tron, coin: tron });
  expect(router.location.value?.path).toBe('/send');

  // Back to the book, which lies under the send page, to look at the other tabs.
  router.pop();
  await tap('contacts_chain_tab_bitcoin');
  expect(screen.getByText('Bob')).toBeTruthy();
  // Bob is on Bitcoin and the active wallet is on TRON, so his row has no send button.
  expect(view('contact_send')).toBeNull();
  await tap('contacts_chain_tab_zano');
  expect(screen.getByText('No Zano contacts yet')).toBeTruthy();
  await tap('contacts_add_for_coin');
  expect(view('contact_chain_chip_zano')?.getAttribute('aria-pressed')).toBe('true');
});

test('an open book shows what a backup brings', async () => {
  await openBook(sampleContact(tron, { name: 'Tina' }));
  const ben = sampleContact(tron, { id: 'ben', name: 'Ben', address: 'TB' }).toJSON();
  const source = sl.get(contactsLocalDataSourceToken);
  // Written past the cubit, as JSON like the records already stored. The open page hears of it
  // through the announcement that follows.
  await source.writeAll((stored) => ({ contacts: [...stored, ben], result: undefined }));
  await act(async () => sl.get(restoredDataToken).announce());
  expect(screen.getByText('Ben')).toBeTruthy();
});

test('a contact is deleted by a second tap that comes soon but not at once, and can be brought back', async () => {
  await openBook(sampleContact(tron));
  await tap('contact_delete');
  // No fake time has passed since the first tap, so the button takes this one for a tremor and
  // ignores it.
  await tap('contact_delete_confirm');
  expect(saved()).toHaveLength(1);
  await pass(10_000); // Here each click counts as one of keys.
  expect(view('contact_delete_confirm')).toBeNull();
  await tap('contact_delete');
  // More than the 2,600 ms a quick pointer gets and less than the 10,000 ms for keys, so the
  // button must still be armed.
  await pass(9_900);
  expect(document.activeElement).toBe(view('contact_delete_confirm'));
  await tap('contact_delete_confirm');
  expect(saved()).toEqual([]);
  expect(screen.getByText('No contacts yet')).toBeTruthy();
  // The action of the snack bar is undo. The contact returns with the same name, address and coin;
  // its id is not compared.
  await act(async () => sl.get(snackBarsToken).current?.action?.onPressed());
  const { name, address } = sampleContact(tron);
  expect(saved()).toMatchObject([{ name, address, coin: tron }]);
});

test('a contact that the disk keeps is not said to be gone, nor one to be back that isn’t', async () => {
  await openBook(sampleContact(tron));
  // The first second puts the confirming tap beyond the tremor limit but within the armed time.
  // The second one lets the outcome reach the snack bar, which is what the helper returns.
  const remove = async () => {
    await tap('contact_delete');
    await pass(1_000);
    await tap('contact_delete_confirm');
    await pass(1_000);
    return sl.get(snackBarsToken).current;
  };
  device.files.fail = () => new FileSystemError('ENOSPC', 'contacts.json', 'the disk is full');
  expect(await remove()).toMatchObject({ message: 'Something went wrong. Please try again.' });
  // The disk works again, so the same contact, still in the list after the failed attempt, can now
  // be removed.
  device.files.fail = () => null;
  const removed = await remove();
  expect([removed?.message, saved()]).toEqual(['Contact removed', []]);
  device.files.fail = () => new FileSystemError('ENOSPC', 'contacts.json', 'the disk is full');
  // Undo has to write too. With the disk full again, it reports the failure in a new snack bar.
  await act(async () => removed?.action?.onPressed());
  await pass(1_000);
  expect(sl.get(snackBarsToken).current?.message).toContain("Your contact couldn't be saved.");
});

test('a tap beside a half-filled contact puts the keyboard away, and the next one the sheet', async () => {
  await openBook();
  await tap('contacts_add');
  const field = view('contact_name_field') ?? expect.fail();
  // A change event doesn't focus the field, so this is done by hand; otherwise the first tap on
  // the barrier would have no keyboard to put away.
  act(() => field.focus());
  await type('contact_name_field', 'Ann');
  await tap('modal_barrier');
  // Three routes are the start page, the book and the sheet: the first tap took the focus only.
  // The second tap leaves two.
  expect([document.activeElement === field, router.routes.length]).toEqual([false, 3]);
  await tap('modal_barrier');
  expect(router.routes.length).toBe(2);
});

test('an alias is saved with its address, and not before that is known', async () => {
  await openBook();
  await tap('contacts_add');
  await tap('contact_chain_chip_zano');
  isAliasFree = true;
  await type('contact_address_field', '@alise');
  await pass(350);
  await tap('contact_save');
  expect(view('contact_status')?.textContent).toContain('Still resolving that alias.');
  isAliasFree = false;
  await type('contact_address_field', '@Alice');
  // Comes right after the typing, before the alias has an address. The list below holds exactly
  // one contact, so this tap saved nothing.
  await tap('contact_save');
  await pass(350);
  expect(view('contact_status')?.textContent).toBe('✓ ZxBvJD…nrMTBp');
  await tap('contact_save');
  // The name was never typed: it comes from the alias, without the @ and in lower case.
  const alice = { name: 'alice', alias: 'alice', address: sampleAddresses.zano, coin: zano };
  expect(saved()).toMatchObject([alice]);
  await pass(500);
  expect(view('contact_save')).toBeNull();
  expect(screen.getByRole('status', { name: '' }).textContent).toBe('Contact saved'); // For whoever can't see the list.
});

test('a contact that came with nothing but an alias can be renamed', async () => {
  await openBook(sampleContact(zano, { alias: 'alice', address: '' }));
  await tap('contacts_chain_tab_zano');
  // Opens the contact for editing, changes its name, waits for the alias lookup, saves, and waits
  // until the sheet has gone, so that it can be called again.
  const rename = async (name: string) => {
    await tap(`contact_${saved()[0]?.id}`);
    await type('contact_name_field', name);
    await pass(350);
    await tap('contact_save');
    await pass(500);
  };
  // The alias can't be found now, yet the rename must go through, with the address left empty.
  isAliasFree = true;
  await rename('Alice');
  expect(saved()).toMatchObject([{ name: 'Alice', alias: 'alice', address: '' }]);
  // Once the alias resolves, the same kind of rename also fills in the missing address.
  isAliasFree = false;
  await rename('Alina');
  expect(saved()).toMatchObject([{ name: 'Alina', alias: 'alice', address: sampleAddresses.zano }]);
});

test('a name that came with an alias goes with it, and a typed one stays', async () => {
  await openBook();
  await tap('contacts_add');
  await tap('contact_chain_chip_zano');
  // Types into the address field, waits for the lookup, and returns what the name field then
  // holds.
  const nameFor = async (alias: string) => {
    await type('contact_address_field', alias);
    await pass(350);
    return (view('contact_name_field') as HTMLInputElement).value;
  };
  expect(await nameFor('@alice')).toBe('alice');
  expect(await nameFor('@bob')).toBe('bob');
  expect(await nameFor('bob')).toBe('');
  await type('contact_name_field', 'Bobby');
  expect(await nameFor('@carol')).toBe('Bobby');
});

test('a book that the disk refuses is not shown as an empty one', async () => {
  const path = `${device.files.folders.applicationSupport}/contacts.json`;
  // The file is written before the disk starts to fail, and past the cubit, so that the page's own
  // load is the first to meet the error.
  await device.files.writeText(path, JSON.stringify({ contacts: [sampleContact(tron)] }));
  device.files.fail = () => new FileSystemError('EIO', path, 'the disk fails');
  await openBook();
  expect(screen.queryByText('No contacts yet')).toBeNull();
  device.files.fail = () => null;
  // The disk works again, so a second load finds the contact that was there all along.
  await act(async () => fireEvent.click(screen.getByText('Retry')));
  expect(screen.getByText('Alice')).toBeTruthy();
});

test('a refused contact can be put right, and one that exists keeps its chain', async () => {
  await openBook(sampleContact(tron), sampleContact(bitcoin));
  await tap(`contact_${saved().find(({ coin }) => coin === tron)?.id}`);
  // An existing contact offers no other chain to move to.
  expect(view('contact_chain_chip_bitcoin')).toBeNull();
  await type('contact_address_field', 'T');
  await tap('contact_save');
  expect(view('contact_status')?.textContent).toBe('Invalid TRON address.');
  // The space in front is dropped, and the verdict changes with the typing, without another tap on
  // save.
  await type('contact_address_field', ` ${sampleAddresses.tron}`);
  expect(view('contact_status')?.textContent).toBe('✓ TJRabP…jpRTv8');
  await type('contact_name_field', 'Tina');
  await act(async () => fireEvent.keyDown(view('contact_name_field') as HTMLElement, { key: 'Enter' }));
  // Both were called Alice. Enter in the name field saved the TRON one under its new name, and the
  // Bitcoin one is untouched.
  expect(saved().map(({ name }) => name)).toEqual(['Alice', 'Tina']);
});

/**
 * The sheet's promise settles only when the sheet is done, so it is not awaited. The mock records
 * what it resolves to, and each test checks that after its own taps.
 */
async function pick(coin: CoinType) {
  const onPicked = vi.fn();
  await act(async () => {
    void showContactPickerSheet(router, coin).then(onPicked);
  });
  return onPicked;
}

test('a contact is picked by its alias as people write it', async () => {
  await save(sampleContact(zano, { name: 'Bob', alias: 'bob777' }));
  const onPicked = await pick(zano);
  // The @, the capital and the trailing space are all ignored: the stored alias is `bob777`.
  await type('contact_search', '@Bob777 ');
  await tap(`contact_${saved()[0]?.id}`);
  expect(onPicked).toHaveBeenCalledExactlyOnceWith(saved()[0]);
});

test('a contact is picked by a part of its address', async () => {
  await save(sampleContact(bitcoin, { name: 'Bob' }));
  const onPicked = await pick(bitcoin);
  await type('contact_search', 'nobody');
  expect(screen.getByText('No Bitcoin contacts yet')).toBeTruthy();
  // Bob exists and merely doesn't match, so the sheet doesn't suggest adding a contact.
  expect(view('contacts_add_for_coin')).toBeNull();
  await type('contact_search', ' W508D6 ');
  const [bob] = saved();
  await tap(`contact_${bob?.id}`);
  expect(onPicked).toHaveBeenCalledExactlyOnceWith(bob);
});

// Both contacts get saved, but the picker was opened for TRON: the TRON one is handed over, while
// the Bitcoin one makes it resolve to null.
test.each([tron, bitcoin])('a first contact of %s is picked when it is for TRON', async (coin) => {
  const onPicked = await pick(tron);
  await tap('contacts_add_for_coin');
  await tap(`contact_chain_chip_${coin.name}`);
  await type('contact_address_field', sampleAddresses[coin.name]);
  expect(onPicked).not.toHaveBeenCalled();
  await tap('contact_save');
  expect(saved()).toHaveLength(1);
  expect(onPicked).toHaveBeenCalledExactlyOnceWith(coin === tron ? saved()[0] : null);
});
