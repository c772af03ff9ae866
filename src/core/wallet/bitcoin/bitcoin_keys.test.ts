/*
 * Checks key derivation against a file of known addresses, for each script type and for both the
 * receive and the change chain. A second test covers how a phrase may be typed and what a
 * passphrase does to it.
 */
import { expect, test } from 'vitest';
import { bitcoinAccountKey, bitcoinFirstAddress, deriveBitcoinScripts } from './bitcoin_keys';
import { BitcoinScriptType } from './bitcoin_script_type';
import vectors from './testing/bitcoin_addresses.json';

/**
 * Each phrase of the file gives three cases, one for each script type, with the addresses expected
 * of that type.
 */
const accounts = vectors.flatMap(({ phrase, passphrase, ...expected }) =>
  BitcoinScriptType.members.map((path) => ({ mnemonic: phrase, passphrase, path, expected: expected[path] })),
);

test.each(accounts)('$path addresses of "$mnemonic", "$passphrase"', async ({ expected, ...account }) => {
  const accountKey = await bitcoinAccountKey(account);
  for (const chain of ['receive', 'change'] as const) {
    for (const [index, address] of Object.entries(expected[chain])) {
      // One address at a time, as the file lists them by index: the key "5" would ask for start 5
      // and count 1.
      const range = { accountKey, path: account.path, chain, start: Number(index), count: 1 };
      expect(deriveBitcoinScripts(range)).toMatchObject([{ chain, index: Number(index), address }]);
    }
  }
});

test('accents give the same wallet however they are typed, and a passphrase another one', async () => {
  const mnemonic =
    'alarmer glace social croquer chasseur jambe quasar révolte muscle chercher intense flexion';
  const firstAddress = (phrase: string, passphrase = '') =>
    bitcoinFirstAddress({ mnemonic: phrase, passphrase, path: 'bip84' });
  const address = await firstAddress(mnemonic.normalize('NFC'));
  // Blanks in front, tabs, capitals and accents split off from their letters must all be
  // normalised away.
  expect(await firstAddress(`  ${mnemonic.normalize('NFD').toUpperCase().replaceAll(' ', '\t')}`)).toBe(
    address,
  );
  expect(await firstAddress(mnemonic, 'é')).not.toBe(address);
  expect(await firstAddress(mnemonic, 'e\u0301')).toBe(await firstAddress(mnemonic, 'é'));
  // Both words are in the French list, so it is the checksum that gives the changed phrase away.
  await expect(firstAddress(mnemonic.replace('glace', 'muscle'))).rejects.toThrow('not a BIP39 phrase');
});
