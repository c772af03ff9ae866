/*
 * Tests the way from the text of a phrase record to a `SeedEntry` and back. Good records must be
 * written as they were read, and odd ones must give the expected error, reading or reason. The
 * later tests go straight to the coin adapters and the fingerprint, for rules that the decoder
 * relies on.
 */
import { expect, test } from 'vitest';
import { type CoinName, CoinType } from '../../../coins/coin_type';
import { CoinBackupAdapter } from '../coins/coin_backup_adapter';
import { canonicalJson } from '../json/canonical_json';
import { isJsonMap } from '../json/is_json_map';
import { parseBackupJson } from '../json/parse_backup_json';
import { replaced } from '../testing/replaced';
import { seedRecord, seedText } from '../testing/seed_texts';
import vectors from '../testing/seeds.json';
import { decodeSeedEntry } from './decode_seed_entry';
import { SeedRecord } from './seed_record';
import { SeedSecret } from './seed_secret';
import { computeWalletFingerprint, isV1Fingerprint } from './wallet_fingerprint';

function decode(text: string) {
  const json = parseBackupJson(text);
  return isJsonMap(json) ? decodeSeedEntry(json) : expect.fail('no record');
}

test.each(vectors.records)('a $coin record is read and written', ({ coin, fingerprint, record }) => {
  const read = decode(record);
  expect(read).toMatchObject({ coin, fingerprint });
  // For an `UnknownSeedRecord` the left side is false, which never equals the text, so the test
  // fails.
  expect(read instanceof SeedRecord && canonicalJson(read.toJson())).toBe(record);
  // Takes the first word of the phrase, up to the first white space, to prove that turning the
  // record into a string doesn't give it away. If the pattern finds nothing, `word` is '' and the
  // check fails, since every string contains ''.
  const [word = ''] = seedText(coin).match(/(?<="seed":")\S+/) ?? [];
  expect(word && String(read)).not.toContain(word);
});

test('a changed record is as good as a new one', () => {
  const record = seedRecord('<monero>');
  const archived = record.copyWith({ archived: true, displayName: 'Old' });
  expect(archived.toJson()).toEqual({ ...record.toJson(), archived: true, displayName: 'Old' });
  expect(() => record.copyWith({ displayName: '' })).toThrow('displayName required');
  // The address is part of a Monero wallet's identity, so a copy with another address no longer
  // fits its fingerprint.
  expect(() => record.copyWith({ expectedAddress: '4' })).toThrow('fingerprint does not match identity');
});

// The first name has 200,000 characters. Its first 400 are 200 letters and 200 line breaks, and
// without the breaks exactly 200 letters remain. The tab isn't empty, so it passes as a name, but
// nothing is left of it and the coin's own name steps in.
test.each([
  ['W\n'.repeat(100_000), 'W'.repeat(200)],
  ['\t', 'Ethereum'],
])('a name that fits in no line does not keep the wallet back', (displayName, shown) => {
  const json = { ...seedRecord('<ethereum>').toJson(), displayName };
  expect(decodeSeedEntry(json)).toMatchObject({ displayName: shown });
});

interface OddCase {
  readonly what: string;
  readonly changes: string[][];
  readonly unreadable?: string;
  readonly detail?: string;
  readonly error?: string;
  readonly readAs?: string[][];
}

// There are three outcomes. With `error` the decoding throws. A usable record must equal the base
// text with `readAs` applied, or the plain base text if there is none. Any other must give the
// reason in `unreadable`.
test.each<OddCase>(vectors.odd)('$what', ({ changes, detail, error, readAs, unreadable }) => {
  const base = seedText('ethereum');
  const text = replaced(base, changes);
  if (error) {
    expect(() => decode(text)).toThrow(error);
    return;
  }
  const read = decode(text);
  if (read instanceof SeedRecord) {
    expect(canonicalJson(read.toJson())).toBe(replaced(base, readAs ?? []));
  } else {
    expect(read.cause).toBe(unreadable);
    // The raw JSON must still be the changed text, so nothing of a record that can't be used gets
    // lost.
    expect(canonicalJson(read.raw)).toBe(text);
    expect(read.detail).toContain(detail ?? '');
  }
});

test.each(vectors.more)('$coin $derivation $address', ({ address, coin: name, derivation, fingerprint }) => {
  const coin = CoinType.byName(name)?.name ?? expect.fail(name);
  const adapter = CoinBackupAdapter.forCoin(coin);
  const identity = adapter.fingerprintIdentity(derivation, address);
  const computed = computeWalletFingerprint({
    coin,
    identity,
    network: 'mainnet',
    scheme: adapter.writeScheme,
  });
  expect(computed).toBe(fingerprint);
  // One digit too many: the whole text has to match, not just its beginning.
  expect(isV1Fingerprint(`${computed}0`)).toBe(false);
});

// Keys beyond the expected ones are refused, not ignored. A value of the wrong kind, such as an
// index of -1, is reported as missing.
test.each<[CoinName, object, string]>([
  ['zano', { path: 1 }, 'zano records carry no derivation parameters'],
  ['bitcoin', { scriptType: 'bip86' }, 'bitcoin derivation.scriptType "bip86" unknown'],
  ['bitcoin', { scriptType: null }, 'bitcoin derivation.scriptType missing'],
  ['bitcoin', { scriptType: 'bip84', a: 1 }, 'bitcoin derivation must be exactly {scriptType}'],
  ['bitcoinCash', { path: 'old' }, 'bitcoin cash derivation.path "old" unknown'],
  ['tron', { path: "m/44'", a: 1 }, 'bip39-tron-v1 derivation must be exactly {path}'],
  ['solana', { path: "m/44'/501'/1'/0'" }, `solana derivation.path "m/44'/501'/1'/0'" unknown`],
  ['zcash', { accountIndex: 0 }, 'zcash derivation must be exactly {accountIndex, useQsk}'],
  ['zcash', { accountIndex: -1, useQsk: false }, 'zcash derivation.accountIndex missing'],
  ['zcash', { accountIndex: 0, useQsk: 'no' }, 'zcash derivation.useQsk missing'],
])('%s refuses %o', (coin, derivation, message) => {
  expect(() => CoinBackupAdapter.forCoin(coin).validateDerivation({ ...derivation })).toThrow(message);
});

test('a Monero phrase has 12, 13, 24 or 25 words', () => {
  // Returns a function because `toThrow` has to make the call itself. The text ends with a space,
  // which must not count as another word: 25 would otherwise become 26 and be refused.
  const check = (count: number) => () =>
    CoinBackupAdapter.forCoin('monero').validateSecret(new SeedSecret('word '.repeat(count)));
  expect(check(25)).not.toThrow();
  expect(check(14)).toThrow('monero-seed-v1 seed must have 12/13/24/25 words, got 14');
});
