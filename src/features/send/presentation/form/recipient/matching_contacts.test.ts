/*
 * Covers the loose search while typing and the exact lookup of a recipient.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleContact } from '#/core/contacts/testing/sample_contacts';
import { contactBehind, matchingContacts } from './matching_contacts';

/**
 * The newest is in the middle, so an unsorted result would fail.
 */
const contacts = [
  { name: 'Alice', alias: '', address: 'ZxAAA', updatedAt: 1 },
  { name: '', alias: 'bob', address: 'ZxBBB', updatedAt: 3 },
  { name: 'Bobby', alias: 'robert', address: '', updatedAt: 2 },
].map((given, index) => sampleContact(CoinType.zano, { id: `${index}`, ...given }));

// After "@" only aliases count: "ob" is in "bob" and "robert". "xa" finds Alice by her address.
test.each([
  ['', ['bob', 'Bobby', 'Alice']],
  ['@', ['bob', 'Bobby']],
  ['@OB ', ['bob', 'Bobby']],
  [' BOB', ['bob', 'Bobby']],
  ['xa', ['Alice']],
  ['carol', []],
])('"%s" finds %j, the latest first', (typed, found) => {
  expect(matchingContacts(contacts, typed).map(({ alias, name }) => name || alias)).toEqual(found);
});

// Letter case matters here, and "@" alone must not find Alice, who has no alias.
test.each([
  ['ZxBBB', 'bob'],
  ['zxbbb', undefined],
  ['@robert', 'robert'],
  ['@', undefined],
])('who is behind "%s"', (recipient, alias) => {
  expect(contactBehind(contacts, recipient)?.alias).toBe(alias);
});
