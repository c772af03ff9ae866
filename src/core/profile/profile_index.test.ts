/*
 * Pins down the rules of the profile index: the single chain of decoys, the changes it refuses and
 * the stored form. The tests share `chain`, where `a` is the decoy of the real profile and `b` the
 * decoy of `a`. A change answers an index or throws and leaves the one it was called on as it is,
 * so the cases can start from the same values.
 */
import { expect, test } from 'vitest';
import { ProfileIndex } from './profile_index';

const a = 'aaaaaaaaaaaa';
const b = 'bbbbbbbbbbbb';
const c = 'cccccccccccc';

const { initial } = ProfileIndex;
/**
 * The slots run against the order of the chain: `a` has depth 1 and slot 2, `b` has depth 2 and
 * slot 1. Code that mixes up depth and slot would fail here.
 */
const chain = initial.withChild(a, 'real', 2).withChild(b, a, 1);

test('a chain of decoys gives its slots free from the named profile on down', () => {
  expect(chain.slots).toEqual(['real', b, a]);
  expect(chain.descendantsOf('real')).toEqual([a, b]);
  expect(['real', a, b].map((id) => chain.depthOf(id))).toEqual([0, 1, 2]);
  expect(chain.slotsHeldBy('real')).toEqual([0, 2, 1]);
  expect(String(chain)).toBe('ProfileIndex(3 profile(s))');

  const openedWithB = chain.withLastPinSlot(1);
  // This frees slot 2 of `a` and slot 1 of its descendant `b`. The last PIN slot was 1, one of the
  // two, so it falls back to 0. The parents stay, which is why both are still descendants.
  const off = openedWithB.deactivate(a);
  expect(off.slots).toEqual(['real', null, null]);
  expect(off.lastPinSlot).toBe(0);
  expect(off.descendantsOf('real')).toEqual([a, b]);
  expect(off.isActive(a)).toBe(false);
  // A decoy can be activated alone, while the one it was made from stays inactive.
  expect(off.activate(b, 2).slots).toEqual(['real', null, b]);

  expect(openedWithB.without(b)).toEqual(initial.withChild(a, 'real', 2));
  expect(openedWithB.without(a)).toEqual(initial);
  // Slot 2 belongs to `a` and isn't freed along with `b`, so it remains the last one.
  expect(chain.withLastPinSlot(2).without(b).lastPinSlot).toBe(2);
});

// The checks run in a fixed order, so a case has to pass those before the one it names. With `a`
// deactivated both decoy slots are empty, yet `parents` still counts two, and that refuses `c`.
test.each<[error: string, change: () => ProfileIndex]>([
  ['unknown parent profile', () => initial.withChild(b, a)],
  ['profile already exists', () => chain.withChild(a, b)],
  ['profile already exists', () => initial.withChild('real', 'real')],
  ['the parent profile already has a decoy', () => chain.withChild(c, 'real')],
  ['not the id of a decoy profile', () => initial.withChild(a.toUpperCase(), 'real')],
  ['no further decoy profile is possible', () => chain.deactivate(a).withChild(c, b, 1)],
  ['slot is not a decoy slot', () => initial.withChild(a, 'real', 0)],
  ['slot is not a decoy slot', () => initial.withChild(a, 'real', 3)],
  ['slot is taken', () => initial.withChild(a, 'real', 1).withChild(b, a, 1)],
  ['unknown decoy profile', () => initial.activate(a, 1)],
  ['unknown decoy profile', () => initial.activate('real', 1)],
  ['profile is already active', () => initial.withChild(a, 'real', 1).activate(a, 2)],
  ['the real profile cannot be deactivated', () => chain.deactivate('real')],
  ['the real profile cannot be removed', () => chain.without('real')],
  ['slot is empty', () => initial.withLastPinSlot(1)],
  ['slot is empty', () => chain.withLastPinSlot(3)],
])('refuses a change: %s', (error, change) => {
  // Given an error object, `toThrow` compares the whole message; a string would only have to occur
  // in it.
  expect(change).toThrow(new Error(error));
});

const stored = { v: 1, slots: ['real', b, a], parents: { [a]: 'real', [b]: a }, lastPinSlot: 1 };

test('the stored form is read back', () => {
  // Comparing the texts fixes the order of the fields too, which `toEqual` would ignore.
  expect(JSON.stringify(chain.withLastPinSlot(1))).toBe(JSON.stringify(stored));
  expect(ProfileIndex.fromJson(stored)).toEqual(chain.withLastPinSlot(1));
  expect(JSON.stringify(initial)).toBe('{"v":1,"slots":["real",null,null],"parents":{},"lastPinSlot":0}');
});

// The length of the chain gives away wrong parents: of two decoys of the real profile only the
// first is followed, which makes 1 against 2 parents, and a circle is never entered from the real
// profile, which makes 0.
test.each<[fault: string, json: unknown]>([
  ['not an object', [stored]],
  ['another version', { ...stored, v: 2 }],
  ['a fourth slot', { ...stored, slots: [...stored.slots, null] }],
  ['a decoy in slot 0', { ...stored, slots: [a, b, null] }],
  ['the real profile in slot 1', { ...stored, slots: ['real', 'real', a] }],
  ['one decoy in two slots', { ...stored, slots: ['real', a, a] }],
  ['a slot of an unknown profile', { ...stored, slots: ['real', b, c] }],
  ['a slot that is left out', { ...stored, slots: ['real', b] }],
  ['an upper-case id', { ...stored, slots: ['real', b, null], parents: { AAAAAAAAAAAA: 'real', [b]: a } }],
  ['a parent that is no id', { ...stored, parents: { [a]: 7, [b]: a } }],
  ['an unknown parent', { ...stored, parents: { [a]: 'real', [b]: c } }],
  ['two decoys of one profile', { ...stored, parents: { [a]: 'real', [b]: 'real' } }],
  ['a circle', { ...stored, parents: { [a]: b, [b]: a } }],
  ['three decoys', { ...stored, parents: { ...stored.parents, [c]: b } }],
  ['an empty last slot', { ...stored, slots: ['real', null, a] }],
  ['half a slot', { ...stored, lastPinSlot: 0.5 }],
  ['no parents', { ...stored, parents: null }],
])('an index with %s is read as the initial one', (_, json) => {
  expect(ProfileIndex.fromJson(json)).toBe(initial);
});
