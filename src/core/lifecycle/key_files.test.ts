/*
 * Checks that the key file of a closed wallet can be read without the wallet, and that the keys
 * read lead to the right first address. The first test goes the whole way: a real wallet is
 * restored and closed, its file decrypted, parsed and derived from. The others take single steps:
 * addresses from parsed records, odd file contents, and keys from which no address can be derived.
 * They share one container and one fake device, so files stay between tests.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { init } from '#/injection_container';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import phraseAccounts from '../bip39/testing/phrase_accounts.json';
import { type CoinName, CoinType } from '../coins/coin_type';
import { KeyFile } from '../keystore/key_file';
import { keystoreOpener } from '../keystore/keystore_opener';
import type { KeyFileKind, WalletKeys } from '../keystore/wallet_keys';
import { JsonRecord } from '../utils/json_record';
import bitcoinAddresses from '../wallet/bitcoin/testing/bitcoin_addresses.json';
import bitcoinCashAddresses from '../wallet/bitcoin_cash/testing/bitcoin_cash_addresses.json';
import { offlineWalletFactoryToken } from '../wallet/lifecycle_wallet';
import { FakeZcashEngine } from '../wallet/zcash/testing/fake_zcash_engine';
import zcashAccounts from '../wallet/zcash/testing/zcash_accounts.json';
import { keyFiles } from './key_files';

const password = '4OHi4-Tl5ufo6err7O3u7_Dx8vP09fb3-Pn6-_z9_v8=';
/**
 * The fake engine must be part of the device before `init`, so that the Zcash wallet finds it in
 * the container.
 */
const engine = new FakeZcashEngine();
const device = createFakeDevice({ engines: engine.engines });
const { files, jobs } = device;

beforeAll(() => init(device));
afterAll(() => sl.reset());

/**
 * Fails the test for a coin whose entry is null, as for Monero and Zano, whose engines keep the
 * keys.
 */
async function kindOf(coin: CoinName): Promise<KeyFileKind> {
  const kind = await keyFiles[coin]?.();
  return kind ?? expect.fail(`${coin} has no key files`);
}

const bitcoin = bitcoinAddresses[1];
const bitcoinCash = bitcoinCashAddresses[1];
const account = phraseAccounts[2];
/**
 * A vector with a passphrase, so that one lost on the way through the file would show.
 */
const zcash = zcashAccounts.find(({ passphrase }) => passphrase !== '');
/**
 * `birthdayHeight` has to equal the `restoreHeight` that the test below passes to `restore`.
 */
const zcashFile = { accountIndex: 0, useQsk: false, birthdayHeight: 3_550_000, network: 'mainnet' };

// Each row holds the coin, its test vector, the derivation given to `restore`, what the file
// stores besides phrase and passphrase, and the expected address. The two middle parts can differ:
// Ethereum and TRON store no path, and Solana stores `m/44'/501'/0'` as `trust`.
test.each([
  ['bitcoin', bitcoin, { scriptType: 'bip49' }, { scriptType: 'bip49' }, bitcoin?.bip49.receive[0]],
  ['bitcoinCash', bitcoinCash, { path: 'preSplit' }, { path: 'preSplit' }, bitcoinCash?.preSplit.receive[0]],
  ['ethereum', account, { path: "m/44'/60'/0'/0/0" }, {}, account?.ethereum.address],
  ['tron', account, { path: "m/44'/195'/0'/0/0" }, {}, account?.tron.address],
  ['solana', account, { path: "m/44'/501'/0'" }, { path: 'trust' }, account?.solana.trust.address],
  [
    'zcash',
    zcash,
    { accountIndex: 0, useQsk: false },
    { ...zcashFile, ua0: zcash?.unifiedAddress },
    zcash?.unifiedAddress,
  ],
] as const)('a closed %s wallet is read and proved', async (name, vector, derivation, ownPart, address) => {
  const { passphrase, phrase: mnemonic } = vector ?? expect.fail('no vector');
  // Set before the wallet is made, as the fake engine answers with it. The other coins' rows don't
  // depend on it.
  engine.answers.viewingKey = zcash?.viewingKey ?? '';
  const coin = CoinType.byName(name) ?? expect.fail(name);
  const location = { coin, path: `/support/wallet_${name}`, password };
  const wallet = await sl.get(offlineWalletFactoryToken)(location);
  await wallet.restore({ seed: mnemonic, passphrase, derivation, restoreHeight: 3_550_000 });
  await wallet.close();

  const kind = await kindOf(name);
  // Decrypts the file without `KeyFile`, to see the exact text that the wallet wrote.
  const open = keystoreOpener(JSON.parse(await files.readText(location.path)), kind.chain);
  const payload = new TextDecoder().decode(await open(password));
  // Compared as text, so the order of the fields counts, and an additional field fails the test.
  expect(payload).toBe(JSON.stringify({ mnemonic, passphrase, ...ownPart }));

  const keys = await new KeyFile(files, kind).read(location);
  // The derivation must come back as it was given to `restore`, even where the file doesn't hold
  // it: Ethereum's path has to be supplied by the reader.
  expect(keys).toMatchObject({ mnemonic, passphrase, derivation });
  expect(await kind.firstAddress(keys, jobs)).toBe(address);
});

test.each(phraseAccounts)('the first addresses of "$phrase", "$passphrase"', async (vector) => {
  const { ethereum, passphrase, phrase: mnemonic, solana, tron } = vector;
  const addressIn = async (coin: CoinName, ownPart: object = {}) => {
    const kind = await kindOf(coin);
    // Parses a plain record, so neither a file nor encryption is involved.
    return kind.firstAddress(kind.parse(new JsonRecord({ mnemonic, passphrase, ...ownPart })), jobs);
  };
  expect(await addressIn('ethereum')).toBe(ethereum.address);
  expect(await addressIn('tron')).toBe(tron.address);
  expect(await addressIn('solana', { path: 'standard' })).toBe(solana.standard.address);
  expect(await addressIn('solana', { path: 'trust' })).toBe(solana.trust.address);
});

/**
 * Three words are too few for a BIP39 phrase. Reading a file accepts them all the same; the phrase
 * is first put to use when an address is derived.
 */
const mnemonic = 'legal winner thank';

// A string is the expected error, an object the part of the keys that must match. Bitcoin falls
// back to `bip84` for a missing or unknown script type, while Solana refuses `Trust`, as case
// counts.
test.each<[CoinName, object, Partial<WalletKeys> | string]>([
  ['bitcoin', {}, { passphrase: '', derivation: { scriptType: 'bip84' } }],
  ['bitcoin', { scriptType: 'bip86' }, { derivation: { scriptType: 'bip84' } }],
  ['bitcoinCash', {}, 'Bitcoin Cash wallet file payload is malformed'],
  ['solana', { path: 'Trust' }, 'Solana wallet file payload is malformed'],
  ['tron', { mnemonic: 12 }, 'TRON wallet file payload is malformed'],
  ['zcash', { birthdayHeight: 5 }, { derivation: { accountIndex: 0, useQsk: false }, restoreHeight: 5 }],
  ['zcash', {}, 'Zcash wallet file payload is malformed'],
  [
    'zcash',
    { birthdayHeight: 5, network: 'testnet' },
    'This Zcash wallet was created for testnet; this build targets mainnet',
  ],
])('a %s file with %o', async (coin, ownPart, expected) => {
  const file = new KeyFile(files, await kindOf(coin));
  const location = { path: '/support/odd', password };
  // `ownPart` comes last, so a row can replace the phrase too, as the TRON one does with the
  // number 12.
  await file.write(location, { mnemonic, ...ownPart });
  const reading = file.read(location);
  await (typeof expected === 'string'
    ? expect(reading).rejects.toThrow(expected)
    : expect(reading).resolves.toMatchObject(expected));
});

// Here the keys are handed over directly, past the parser. So `bip86` reaches the derivation and
// is refused, while in a file it is read as `bip84`.
test.each<[CoinName, WalletKeys['derivation'], string]>([
  ['bitcoin', { scriptType: 'bip84' }, 'Could not derive the Bitcoin account (RangeError)'],
  ['bitcoin', { scriptType: 'bip86' }, 'bitcoin derivation.scriptType "bip86" unknown'],
  ['solana', {}, 'Solana keys without a path'],
  ['zcash', { accountIndex: 0, useQsk: true }, 'ZIP 2005'],
])('%s keys of %o have no address', async (coin, derivation, message) => {
  const kind = await kindOf(coin);
  const deriving = kind.firstAddress({ mnemonic, passphrase: '', derivation }, jobs);
  // `toThrow` with a string looks for a part of the message, so `ZIP 2005` is enough.
  await expect(deriving).rejects.toThrow(message);
});
