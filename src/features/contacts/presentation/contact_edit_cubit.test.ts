/*
 * Checks how the contact form turns typed text into an address, an alias and a status line. The
 * two lookups are mocks and the timers are fake, so a test steps over the typing delay itself
 * instead of waiting. Most expectations compare the whole state with a fresh one that has only the
 * named fields changed, so an unexpected extra field fails too.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AliasResolution } from '#/core/aliases/alias_service';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses, sampleContact } from '#/core/contacts/testing/sample_contacts';
import { ContactEditCubit } from './contact_edit_cubit';
import { ContactEditState } from './contact_edit_state';

const { zano } = CoinType;
const address = sampleAddresses.zano;
/**
 * A status shows the first six and the last six characters of the address.
 */
const found = '✓ ZxBvJD…nrMTBp';
const stillResolving = 'Still resolving that alias. Give it a second, or check the spelling.';

const resolveAlias = vi.fn(async (_: string) => AliasResolution.found(address));
const getAliasByAddress = vi.fn(async (_: string): Promise<readonly string[]> => []);
let edit: ContactEditCubit;
beforeEach(() => {
  vi.useFakeTimers();
  edit = new ContactEditCubit({ resolveAlias, getAliasByAddress });
});
afterEach(() => {
  // One test has closed the cubit already, so closing twice must be harmless. The reset also
  // clears the recorded calls, which lets each test count only its own.
  edit.close();
  vi.resetAllMocks();
  vi.useRealTimers();
});

/**
 * The delay after the last input before a lookup starts; 349 ms must not be enough.
 */
const pause = () => vi.advanceTimersByTimeAsync(350);
const known = (state: Partial<ContactEditState>) => ContactEditState.of(state);

// Each input comes 349 ms after the one before and restarts the delay, so only "al1" is asked for.
// The text is trimmed at once but keeps its capital until the answer arrives. The last argument
// decides about the suggested name: with false the same alias resolves without one.
test('only the last alias that somebody types is looked up, and names a contact without a name', async () => {
  for (const text of ['@', '@al', ' @Al1 ']) {
    edit.onInputChanged(text, zano, true);
    await vi.advanceTimersByTimeAsync(349);
  }
  expect(edit.state).toEqual(known({ input: '@Al1', status: 'Resolving…' }));
  expect(edit.saveBlockReason).toBe(stillResolving);
  await pause();
  expect(resolveAlias.mock.calls).toEqual([['al1']]);
  const state = { input: '@al1', status: found, resolvedAddress: address, resolvedAlias: 'al1' };
  expect(edit.state).toEqual(known({ ...state, suggestedName: 'al1' }));
  expect(edit.saveBlockReason).toBeNull();
  edit.onInputChanged('@al1', zano, false);
  await pause();
  expect(edit.state).toEqual(known(state));
});

// The message for an unknown alias is shown as it is, while another message or a rejected lookup
// becomes "Lookup failed". None of them yields an address, so saving stays blocked.
test.each([
  ['Alias not found', async () => AliasResolution.notFound('Alias not found')],
  ['Lookup failed', async () => AliasResolution.notFound('Could not reach the network.')],
  ['Lookup failed', () => Promise.reject(new TypeError('a reply of another form'))],
])('"%s" keeps the contact from being saved', async (status, answer) => {
  resolveAlias.mockImplementation(answer);
  edit.onInputChanged('@alice', zano, true);
  await pause();
  expect(edit.state).toEqual(known({ input: '@alice', status }));
  expect(edit.saveBlockReason).toBe(stillResolving);
});

test('an address can be saved at once, whatever becomes of the search for its alias', async () => {
  const usable = { input: address, resolvedAddress: address };
  edit.onInputChanged(address, zano, true);
  expect(edit.state).toEqual(known({ ...usable, status: 'Resolving…' }));
  getAliasByAddress.mockRejectedValueOnce(new Error('no network'));
  await pause();
  expect(edit.state).toEqual(known({ ...usable, status: found }));

  edit.onInputChanged(address, zano, true);
  getAliasByAddress.mockResolvedValueOnce(['not-one', '@Alice', 'bob']);
  await pause();
  expect(edit.state).toEqual(
    known({ ...usable, status: '@alice', resolvedAlias: 'alice', suggestedName: 'alice' }),
  );
});

test('a late answer is dropped', async () => {
  const answer = Promise.withResolvers<readonly string[]>();
  getAliasByAddress.mockReturnValue(answer.promise);
  for (const next of [
    () => edit.onInputChanged('Zx', zano, true),
    () => edit.seedFrom(sampleContact(zano)),
    () => edit.close(),
  ]) {
    edit.onInputChanged(address, zano, true);
    await pause();
    next();
    const { state } = edit;
    answer.resolve(['alice']);
    await pause();
    // Compares identity, so even an equal state emitted anew would fail.
    expect(edit.state).toBe(state);
  }
  // One search for each round's address; the unfinished "Zx" starts none.
  expect(getAliasByAddress).toHaveBeenCalledTimes(3);
});

// For other coins the status is there at once and no alias is searched, even after the delay. A
// Zano address typed for such a coin stays as input only, without a resolved address.
test.each(CoinType.values.filter((coin) => coin !== zano))(
  '%s addresses are only looked at',
  async (coin) => {
    const own = sampleAddresses[coin.name];
    edit.onInputChanged(` ${own} `, coin, true);
    expect(edit.state).toMatchObject({ input: own, resolvedAddress: own, resolvedAlias: null });
    expect(edit.state.status).toMatch(/^✓ .{6}….{6}$/);
    edit.onInputChanged(address, coin, true);
    expect(edit.state).toEqual(known({ input: address }));
    await pause();
    expect(getAliasByAddress).not.toHaveBeenCalled();
  },
);

// An alias is preferred as the input, with its sign put in front. With an empty address the alias
// is also the status, and no address counts as resolved.
test.each([
  [{}, { input: address, status: found, resolvedAddress: address }],
  [{ alias: 'al1' }, { input: '@al1', status: found, resolvedAddress: address, resolvedAlias: 'al1' }],
  [
    { alias: 'al1', address: '' },
    { input: '@al1', status: '@al1', resolvedAlias: 'al1' },
  ],
])('a contact with %o begins with what is known', (given, state) => {
  edit.seedFrom(sampleContact(zano, given));
  expect(edit.state).toEqual(known(state));
});
