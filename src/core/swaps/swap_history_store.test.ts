/*
 * Checks the stored history of swaps against fake preferences: lookups, simultaneous writes, the
 * limit on its length, damaged texts and the rescaling of old amounts. Each test starts with empty
 * preferences, a new store and an empty list of log messages. Some tests write the stored text
 * directly, past the store, to play an older or damaged history. The larger tables of cases come
 * from a JSON file, whose fields are the parameters of the tests.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { ProfilePreferences } from '../profile/profile_preferences';
import { AppLogger } from '../utils/logger';
import { SwapHistoryEntry } from './swap_history_entry';
import { SwapHistoryStore } from './swap_history_store';
import { sampleSwap } from './testing/sample_swap';
import vectors from './testing/swap_history.json';

const historyKey = 'swap_history_v1';
const damagedKey = 'swap_history_v1_damaged';

let preferences: FakePreferences;
let store: SwapHistoryStore;
let lines: string[];
beforeEach(() => {
  preferences = new FakePreferences();
  store = new SwapHistoryStore(preferences);
  lines = [];
  AppLogger.init(({ message }) => lines.push(message));
});
afterEach(() => AppLogger.init());

/**
 * The age is id and creation time at once, so a higher number means a newer swap.
 */
const numbered = (age: number, isOpen: boolean) =>
  sampleSwap({ id: `${age}`, createdAt: age, status: isOpen ? 'sending' : 'success' });
const idsOf = (entries: readonly SwapHistoryEntry[]) => entries.map(({ id }) => id);

test('finds swaps by wallet, by what is open and by their payment', async () => {
  const paid = sampleSwap({ id: 'paid', createdAt: 2, depositTxId: 'tx' });
  await store.upsert(
    paid,
    sampleSwap({ id: 'done', createdAt: 4, status: 'cancelled' }),
    sampleSwap({ id: 'private', createdAt: 5, kind: 'privatePay' }),
    sampleSwap({ id: 'other', createdAt: 3, walletId: 'zano_1' }),
  );
  // Newest first by `createdAt`: 5, 4, 3, 2.
  expect(idsOf(store.readAll())).toEqual(['private', 'done', 'other', 'paid']);
  expect(idsOf(store.read('bitcoin_1'))).toEqual(['private', 'done', 'paid']);
  expect(store.activeFor('bitcoin_1')).toEqual(paid);
  // An empty `depositTxId` means that the payment isn't known yet, so searching for an empty text
  // must match no swap.
  expect([store.forDeposit('tx')?.id, store.forDeposit('')]).toEqual(['paid', null]);

  // The same id replaces the entry, and the new time moves it to the front. Refunded is final, so
  // no swap is active; the private payment still there doesn't count as one.
  await store.upsert(paid.copyWith({ status: 'refunded', createdAt: 9 }));
  expect([idsOf(store.readAll())[0], store.activeFor('bitcoin_1')]).toEqual(['paid', null]);
  await store.clear('bitcoin_1');
  expect(idsOf(store.readAll())).toEqual(['other']);
});

test('two writes at once lose nothing, and each stays in the profile whose store it was', async () => {
  let loaded = 'real';
  const profiles = new ProfilePreferences(preferences, () => loaded);
  const ofApp = new SwapHistoryStore(profiles);
  // This view stays with `real`, while `ofApp` follows `loaded`. That is why `late` ends up beside
  // `a` and `b` after the switch, and the other profile stays empty.
  const ofScreen = new SwapHistoryStore(profiles.view('real'));
  await Promise.all([ofApp.upsert(sampleSwap({ id: 'a' })), ofScreen.upsert(sampleSwap({ id: 'b' }))]);
  loaded = '0123456789ab';
  await ofApp.resetForProfile();
  await ofScreen.upsert(sampleSwap({ id: 'late' }));
  expect([ofApp.readAll(), idsOf(ofScreen.readAll())]).toEqual([[], ['a', 'b', 'late']]);
});

test.each(vectors.cap)('with too many swaps: $what', async ({ added, gone, left, open, stored }) => {
  // `open` is either a list of ages or a text whose last word is the highest open age: one ending
  // in " 40" makes ages 1 to 40 open. Otherwise none is.
  const lastOpen = typeof open === 'string' ? Number(open.split(' ').at(-1)) : 0;
  const isOpen = (age: number) => (Array.isArray(open) ? open.includes(age) : age <= lastOpen);
  const ages = Array.from({ length: stored }, (_, index) => index + 1);
  await preferences.setString(historyKey, JSON.stringify(ages.map((age) => numbered(age, isOpen(age)))));
  const next = numbered(stored + 1, added === 'open');
  expect(store.hasRoomFor(next)).toBe(true);
  await store.upsert(next);
  const kept = idsOf(store.readAll());
  expect(kept).toHaveLength(left);
  expect(ages.filter((age) => !kept.includes(`${age}`))).toEqual(gone);
});

test('an old finished swap has no place among a hundred newer ones', async () => {
  await store.upsert(...Array.from({ length: 100 }, (_, index) => numbered(index + 10, false)));
  // The stored ones have ages 10 to 109. A finished swap of age 1 would be the oldest of 101, so
  // it finds no room; an open one of the same age does.
  expect([store.hasRoomFor(numbered(1, false)), store.hasRoomFor(numbered(1, true))]).toEqual([false, true]);
});

test.each(vectors.entries)('an entry with $what', ({ entry, reads }) => {
  const read = () => JSON.stringify(SwapHistoryEntry.fromJson(JSON.parse(entry)));
  if (reads === null) {
    expect(read).toThrow();
  } else {
    // Compares texts, so the order of the fields in `toJSON` and the omission of default values
    // count too.
    expect(read()).toBe(reads);
  }
});

test.each([
  ['no JSON', '[{"id":"a","depositAddress":"bc1q', []],
  ['no list', '{}', []],
  ['one bad entry', JSON.stringify([sampleSwap(), { id: 'b' }]), ['cross:1']],
])('of a history with %s nothing is lost', async (_, text, readable) => {
  await store.upsert(sampleSwap());
  await preferences.setString(historyKey, text);
  expect(idsOf(store.readAll())).toEqual(readable);
  store.readAll();
  // Two reads of the same damaged text, but one line in the log.
  expect(lines).toHaveLength(1);
  // Reading alone sets nothing aside. The copy is made by the first write, which would otherwise
  // destroy the unreadable part.
  expect(preferences.getStringList(damagedKey)).toBeNull();

  await store.upsert(sampleSwap({ id: 'new' }));
  await store.upsert(sampleSwap({ id: 'newer' }));
  // Still one copy after two writes: the second finds a sound history and adds nothing.
  expect(preferences.getStringList(damagedKey)).toEqual([text]);
  expect(idsOf(store.readAll())).toEqual([...readable, 'new', 'newer']);
});

test.each(vectors.migrations)('old amounts: $what', async ({ becomes, done, stored }) => {
  await preferences.setString(historyKey, stored);
  for (const flag of done) {
    await preferences.setBool(flag, true);
  }
  // The second read must leave the amounts alone. Nothing is awaited before the check, because the
  // new text has to be visible as soon as the read returns.
  store.readAll();
  store.readAll();
  expect(preferences.getString(historyKey)).toBe(becomes);
  expect(vectors.flags.every((flag) => preferences.getBool(flag))).toBe(true);
});

test('old amounts are divided once, wherever the app is killed', async () => {
  const [first] = vectors.migrations;
  const text = first?.stored ?? '';
  const whole = new FakePreferences([[historyKey, { kind: 'string', value: text }]]);
  const states: FakePreferences['saved'][] = [];
  // The hook only takes snapshots, and null lets the write go on. Each snapshot is a copy, since
  // `saved` keeps changing, and stands for a disk at the moment of a kill.
  whole.fail = () => {
    states.push(new Map(whole.saved));
    return null;
  };
  new SwapHistoryStore(whole).readAll();
  states.push(new Map(whole.saved));
  // A full rescale makes nine writes: the copy of the old text, the new text, six flags and the
  // removal of the copy. With the final state that makes ten snapshots.
  expect(states.length).toBeGreaterThan(9);
  for (const saved of states) {
    const restarted = new FakePreferences(saved);
    new SwapHistoryStore(restarted).readAll();
    expect(restarted.getString(historyKey)).toBe(first?.becomes);
    // The copy of the old text must be gone after the restart, and every flag set, or a later
    // start would begin the work again.
    expect(restarted.getKeys()).toEqual(new Set([historyKey, ...vectors.flags]));
  }
});

test('a swap of today is never divided', async () => {
  await store.upsert(sampleSwap());
  // A second store over the saved values plays a restart. If the first write had left the flags
  // unset, this read would divide new amounts, those of BTC:BTC by 10 to the 10th.
  expect(new SwapHistoryStore(new FakePreferences(preferences.saved)).byId('cross:1')).toEqual(sampleSwap());
});
