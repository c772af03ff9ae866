/*
 * Checks that `canonical` brings the accepted spellings of an address to a single one, and gives
 * null for text that is no address of the coin. The table `written` serves two tests: its
 * spellings must all lead to the first, and that first one must be refused once a character is
 * changed. A separate table holds addresses of other coins or networks and miswritten ones.
 */
import { expect, test } from 'vitest';
import type { CoinName } from '../coins/coin_type';
import { addressRules } from './address_rules';
import { integratedPracticeAddress, practiceAddressOf } from './codecs/practice_zano_address';

const practiceZano = practiceAddressOf(new Uint8Array(32).fill(1), new Uint8Array(32).fill(2));
const zano =
  'ZxDgmPqAAJh8d9qRQ43uy1GZDeRX1qo13b3gCGX9EufZ6qB4GDXNKxbP98AeMjcgxgBZY4LXnQGgZYSTEdBGhuVv2c7XxnsdC';
const monero =
  '4AkzRFomd9GXQ2XafMgimVRNHdYiEjZmW1YX812RZzF6X28xSg255VSMLABKAjEyx3MrzBRiTBUW99ro31X6b8yMLJg876r';
const subaddress =
  '888tNkZrPN6JsEgekjMnABU4TBzc2Dt29EPAvkRxbANsAnjyPbb3iQ1YBRk1UXcdRsiKc9dhwMVgN5S9cQUiyoogDavup3H';
const segwit = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const taproot = 'bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqzk5jj0';
const ethereum = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const unified =
  'u1l8xunezsvhq8fgzfl7404m450nwnd76zshscn6nfys7vyz2ywyh4cc5daaq0c7q2su5lqfh23sp7fkf3kt27ve5948mzpfdvckzaect2jtte308mkwlycj2u0eac077wu70vqcetkxf';
const sapling = 'zs199rsj4wf23t4stxhntnwe36ckt3ws6wtgs8hkk8fjnl3ertrmwlaeexgz04gw8ng4q9gw9j8ffh';
const transparent = 't1LZdE42PAt1wREUv1YMYRFwJDPHPW8toLL';
const tron = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';
const cash = 'bitcoincash:qr6m7j9njldwwzlg9v7v53unlr4jkmx6eylep8ekg2';
const solana = 'HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk';

/**
 * Coin, the spelling that `canonical` returns, and other spellings of the same address. Base58
 * rows have no others, because there a letter in the other case is a different character.
 * `cash.slice(12)` drops "bitcoincash:", which is 12 characters long.
 */
const written: readonly (readonly [CoinName, address: string, others: readonly string[]])[] = [
  ['zano', zano, []],
  ['zano', practiceZano, []],
  ['zano', integratedPracticeAddress(practiceZano, '0123456789abcdef'), []],
  ['monero', monero, []],
  ['monero', subaddress, []],
  ['bitcoin', segwit, [segwit.toUpperCase()]],
  ['bitcoin', taproot, [taproot.toUpperCase()]],
  ['bitcoin', '37VucYSaXLCAsxYyAPfbSi9eh4iEcbShgf', []],
  ['bitcoin', '1LqBGSKuX5yYUonjxT5qGfpUsXKYYWeabA', []],
  ['ethereum', ethereum, [ethereum.toLowerCase(), `0x${ethereum.slice(2).toUpperCase()}`]],
  ['zcash', unified, [unified.toUpperCase()]],
  ['zcash', sapling, [sapling.toUpperCase()]],
  ['zcash', transparent, []],
  ['zcash', 'tex10wur2u9clts5dcpu2vc6qg93uzyj7cca2xm732', []],
  ['tron', tron, []],
  ['bitcoinCash', cash, [cash.toUpperCase(), cash.slice(12), cash.slice(12).toUpperCase()]],
  ['solana', solana, []],
];

test.each(written)('%s: %s is known however it is written', async (coin, address, others) => {
  const { canonical } = await addressRules[coin]();
  for (const text of [address, ...others]) {
    // The added space and line break require that `canonical` ignores white space around an
    // address.
    expect(canonical(` ${text}\n`)).toBe(address);
  }
});

// Solana is left out because its address is a bare public key without a checksum, so a changed
// character can give another valid address.
test.each(written.filter(([coin]) => coin !== 'solana'))(
  '%s: %s with a wrong character is none',
  async (coin, address) => {
    const { canonical } = await addressRules[coin]();
    const isWrong = Array.from(address).map((right, place) => {
      // Differs from the right character in either case. Both digits belong to the Base58, Bech32
      // and hexadecimal alphabets, so a refusal in the body can't be put down to a foreign
      // character.
      const wrong = right === '7' ? '8' : '7';
      return canonical(address.slice(0, place) + wrong + address.slice(place + 1)) === null;
    });
    // The index of a false entry is the place of the character whose change went unnoticed.
    expect(isWrong).not.toContain(false);
  },
);

// Several texts are valid for another coin in `written`, so a right checksum alone must not be
// enough. `replace` with a string changes just the first match: "0x5aAeb" becomes "0x5AAeb", and
// `segwit` gets a single capital, which Bech32 forbids among small letters.
test.each<readonly [CoinName, what: string, text: string]>([
  ['zano', 'of Monero', monero],
  ['monero', 'of its test network', `9${monero.slice(1)}`],
  ['bitcoin', 'of its test network', 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx'],
  ['bitcoin', 'in mixed case', segwit.replace('q', 'Q')],
  ['bitcoin', 'of Bitcoin Cash', cash],
  ['ethereum', 'with a capital that the checksum lacks', ethereum.replace('aA', 'AA')],
  ['zcash', 'in mixed case', sapling.replace('q', 'Q')],
  ['zcash', 'in capitals that mean another one', transparent.toUpperCase()],
  ['bitcoinCash', 'in the form that Bitcoin uses', '1LqBGSKuX5yYUonjxT5qGfpUsXKYYWeabA'],
  ['solana', 'of Bitcoin', '37VucYSaXLCAsxYyAPfbSi9eh4iEcbShgf'],
  ['tron', 'of Ethereum', ethereum],
])('%s: none is one %s', async (coin, _, text) => {
  expect((await addressRules[coin]()).canonical(text)).toBeNull();
});
