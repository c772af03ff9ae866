/*
 * Checks the order, the headers and the search of the picker's entries. Each entry is flattened to
 * a short text, so that a whole list can be compared at once.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleContact } from '#/core/contacts/testing/sample_contacts';
import { WalletRecord } from '#/core/registry/wallet_record';
import { paidEntries, payingEntries, type WalletPickerEntry } from './wallet_picker_entries';

const { bitcoin, monero, zano } = CoinType;
/**
 * The id and the address both come from the name: "Savings" is reached at "to-Savings", which is
 * what the query "to-sav" finds below.
 */
const wallet = (displayName: string, coin = monero) =>
  new WalletRecord({ id: displayName, displayName, coin, createdAt: 0, receiveAddress: `to-${displayName}` });

const textOf = (entry: WalletPickerEntry) => {
  switch (entry.kind) {
    case 'header':
      return `# ${entry.text}`;
    case 'wallet':
      return entry.wallet.displayName;
    case 'contact':
      return `@${entry.contact.name}`;
    case 'external':
      return 'outside';
  }
};

test('wallets of several coins stand below the names of these, and the outside comes before all', () => {
  const [savings, daily, coins] = [wallet('Savings'), wallet('Daily'), wallet('Coins', bitcoin)];
  const texts = (wallets: readonly WalletRecord[], externalOption = false) =>
    payingEntries({ wallets, externalOption }).map(textOf);
  expect(texts([savings, daily])).toEqual(['Savings', 'Daily']);
  // The coins go in as Bitcoin, Monero, Zano, Monero and come out as Zano, Monero, Bitcoin. Within
  // Monero, Savings stays before Daily, as given.
  expect(texts([coins, savings, wallet('First', zano), daily], true)).toEqual([
    'outside',
    '# Zano',
    'First',
    '# Monero',
    'Savings',
    'Daily',
    '# Bitcoin',
    'Coins',
  ]);
});

// Headers are expected only where both wallets and contacts are found. " SAV " shows that spaces
// around the query and its case don't count.
test.each([
  ['', ['# My wallets', 'Savings', '# Address book', '@Sam']],
  [' SAV ', ['Savings']],
  ['to-sav', ['Savings']],
  ['sam', ['@Sam']],
  ['nobody', []],
])('"%s" finds %j', (query, found) => {
  const contacts = [sampleContact(monero, { name: 'Sam', address: '4abc', alias: '' })];
  expect(paidEntries({ wallets: [wallet('Savings')], contacts, query }).map(textOf)).toEqual(found);
});
