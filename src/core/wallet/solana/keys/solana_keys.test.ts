import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import phraseAccounts from '../../../bip39/testing/phrase_accounts.json';
import slip10Vectors from '../testing/slip10_ed25519.json';
import { slip10Ed25519Key } from './slip10_ed25519_key';
import { solanaAddressesOf, solanaAddressOf, solanaSigningKey } from './solana_keys';
import { SolanaPath } from './solana_path';

test.each(phraseAccounts)('the accounts of "$phrase", "$passphrase"', async (vector) => {
  const { passphrase, phrase: mnemonic, solana } = vector;
  expect(await solanaAddressesOf({ mnemonic, passphrase })).toEqual([
    solana.standard.address,
    solana.trust.address,
  ]);
  const account = { mnemonic, passphrase, path: 'trust' } as const;
  expect(await solanaAddressOf(account)).toBe(solana.trust.address);
  expect(`0x${bytesToHex(await solanaSigningKey(account))}`).toBe(solana.trust.secretSeed);
});

test('keys come out as in the standard', () => {
  for (const { chains, seed } of slip10Vectors) {
    for (const { path, privateKey, publicKey } of chains) {
      const key = slip10Ed25519Key(hexToBytes(seed), path);
      expect([bytesToHex(key), bytesToHex(ed25519.getPublicKey(key))]).toEqual([privateKey, publicKey]);
    }
  }
  expect(() => slip10Ed25519Key(new Uint8Array(64), "m/44'/501")).toThrow('not hardened');
});

test('backups name a path by its steps, key files by its name', () => {
  expect(SolanaPath.fromDerivation({ path: "m/44'/501'/0'" })).toBe('trust');
  expect(SolanaPath.fromDerivation({})).toBeNull();
  const wrong = { path: "m/44'/501'/0'/0" };
  expect(() => SolanaPath.fromDerivation(wrong)).toThrow(`solana derivation.path "m/44'/501'/0'/0" unknown`);
  expect(SolanaPath.parse('trust')).toBe('trust');
  expect(() => SolanaPath.parse('Trust')).toThrow('unknown Solana path "Trust"');
});
