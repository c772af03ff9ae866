/*
 * Compares the derived Zcash keys and the address codecs with recorded accounts and addresses from
 * two JSON files. Derivation is checked first as a whole and then receiver by receiver, after that
 * the unified encoding is read and written back, and the last tests cover which addresses the
 * parser accepts or refuses.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { parseZcashAddress } from '../../../address/codecs/parse_zcash_address';
import { decodeUnified, encodeUnified } from '../../../address/codecs/unified_encoding';
import accounts from '../testing/zcash_accounts.json';
import addresses from '../testing/zcash_addresses.json';
import { deriveZcashAccount } from './derive_zcash_account';
import { orchardKeys } from './orchard_keys';
import { saplingKeys } from './sapling_keys';

test.each(accounts)('account $account of "$phrase", "$passphrase"', async ({ phrase, ...expected }) => {
  const { account: accountIndex, passphrase } = expected;
  const account = await deriveZcashAccount({ mnemonic: phrase, passphrase, accountIndex });
  expect(account).toEqual({
    viewingKey: expected.viewingKey,
    unifiedAddress: expected.unifiedAddress,
    diversifierIndex: expected.diversifierIndex,
  });
  // Reads the address back, so that the receivers inside are compared with separately recorded
  // addresses.
  expect(parseZcashAddress(account.unifiedAddress)).toMatchObject({
    kind: 'unified',
    receivers: { transparent: expected.transparentAddress, sapling: expected.saplingAddress },
  });
});

test('receivers lie at the places where other wallets have them', () => {
  const seed = hexToBytes(addresses.seed);
  for (const { account, diversifierIndex, orchard, sapling } of addresses.unifiedAddresses) {
    const place = BigInt(diversifierIndex);
    // Where the record has no receiver, `&&` puts the same empty value on both sides, and nothing
    // is derived.
    const found = {
      sapling: sapling && saplingKeys(seed, account).receiverAt(place),
      orchard: orchard && orchardKeys(seed, account).receiverAt(place),
    };
    expect(found).toEqual({
      sapling: sapling && hexToBytes(sapling),
      orchard: orchard && hexToBytes(orchard),
    });
  }
});

const texts = [
  ...addresses.unifiedAddresses.map(({ address }) => ['u', address] as const),
  ...addresses.viewingKeys.map(({ viewingKey }) => ['uview', viewingKey] as const),
];

test.each(texts)('%s text %s is read and written', (prefix, text) => {
  expect(encodeUnified(prefix, decodeUnified(prefix, text))).toBe(text);
});

test('a unified address is only paid when its receivers are understood', () => {
  // Makes an item of 43 bytes, the length of a shielded receiver; `hash` makes one of 20.
  const shielded = (type: number) => [type, new Uint8Array(43).fill(type)] as const;
  const hash = (type: number) => [type, new Uint8Array(20)] as const;
  const isPaid = (...items: (readonly [number, Uint8Array])[]) =>
    parseZcashAddress(encodeUnified('u', new Map(items))) !== null;
  // An unknown type 9 does no harm beside a known shielded receiver.
  expect([isPaid(hash(0), shielded(3)), isPaid(shielded(2), shielded(9))]).toEqual([true, true]);
  // Refused: a transparent hash with nothing but an unknown item beside it, and two transparent
  // kinds at once.
  expect([isPaid(hash(0), [9, new Uint8Array(60)]), isPaid(hash(0), hash(1), shielded(3))]).toEqual([
    false,
    false,
  ]);
  // A `Map` keeps the order of insertion, so here type 3 comes before 2, which is refused. Type
  // 0xe1 is refused too, although the unknown 9 was let through.
  expect([isPaid(shielded(3), shielded(2)), isPaid(shielded(3), shielded(0xe1))]).toEqual([false, false]);
  // One byte short of 43.
  expect(isPaid([3, new Uint8Array(42)])).toBe(false);
});

const [first] = addresses.texAddresses;
const whole = [
  ['transparent', first?.transparent ?? ''],
  ['transparent', 't3Vz22vK5z2LcKEdg16Yv4FFneEL1zg9ojd'],
  ['tex', first?.tex ?? ''],
  ['sapling', accounts[0]?.saplingAddress ?? ''],
  ['unified', accounts[0]?.unifiedAddress ?? ''],
] as const;

test.each(whole)('of a %s address no letter can be wrong: %s', (kind, address) => {
  expect(parseZcashAddress(address)?.kind).toBe(kind);
  // Changes one letter at a time, from the fifth on. A 'q' becomes 'p' and all else 'q', so the
  // text always differs from the real address.
  for (let place = 4; place < address.length; place++) {
    const wrong = address[place] === 'q' ? 'p' : 'q';
    expect(parseZcashAddress(address.slice(0, place) + wrong + address.slice(place + 1))).toBeNull();
  }
  // The parser does not trim: a space in front makes the address invalid.
  expect(parseZcashAddress(` ${address}`)).toBeNull();
});

test('a TEX address stands for the transparent one with the same hash', () => {
  for (const { tex, transparent } of addresses.texAddresses) {
    // The null fields are spelled out because `toEqual` would not let an unexpected receiver pass.
    expect(parseZcashAddress(tex)?.receivers).toEqual({ transparent, sapling: null, orchard: null });
  }
});
