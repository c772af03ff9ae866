import { expect, test } from 'vitest';
import {
  bitcoinCashAccountKey,
  bitcoinCashFirstAddress,
  deriveBitcoinCashScripts,
} from './bitcoin_cash_keys';
import { BitcoinCashPath } from './bitcoin_cash_path';
import vectors from './testing/bitcoin_cash_addresses.json';

const accounts = vectors.flatMap(({ phrase, passphrase, ...expected }) =>
  BitcoinCashPath.members.map((path) => ({ mnemonic: phrase, passphrase, path, expected: expected[path] })),
);

test.each(accounts)('$path addresses of "$mnemonic", "$passphrase"', async ({ expected, ...account }) => {
  const accountKey = await bitcoinCashAccountKey(account);
  expect(accountKey).toBe(expected.accountKey);
  for (const chain of ['receive', 'change'] as const) {
    const scripts = deriveBitcoinCashScripts({ accountKey, path: account.path, chain, start: 0, count: 2 });
    expect(scripts.map(({ address }) => address)).toEqual(expected[chain]);
  }
});

test('a phrase counts as it is written, but for its blanks', async () => {
  const mnemonic =
    'alarmer glace social croquer chasseur jambe quasar révolte muscle chercher intense flexion';
  const firstAddress = (phrase: string) =>
    bitcoinCashFirstAddress({ mnemonic: phrase, passphrase: '', path: 'standard' });
  const composed = mnemonic.normalize('NFC');
  expect(await firstAddress(` ${composed.replace(' ', '\n\t')} `)).toBe(await firstAddress(composed));
  expect(await firstAddress(mnemonic.normalize('NFD'))).not.toBe(await firstAddress(composed));
});
