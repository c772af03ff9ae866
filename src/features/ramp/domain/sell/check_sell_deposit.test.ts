/*
 * Runs `checkSellDeposit` against sample orders, changing one thing at a time. `check` builds a
 * sale and an order that fit each other, then lets a case bend the order through `address` and
 * `answer`, or the page's report through `said`. The first tests cover what passes: equal amounts
 * and addresses in different spellings, and the form in which the address comes out. The last
 * table covers refusals, each with its kind of mismatch and its exact message.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { rampOrderAnswer } from '../../testing/ramp_order_answer';
import { sampleRampOrder } from '../../testing/sample_ramp';
import { RampAssets } from '../ramp_assets';
import type { RampOrder } from '../ramp_order';
import { RampReturn } from '../ramp_return';
import { checkSellDeposit } from './check_sell_deposit';

/**
 * Values are `unknown` so that a case can put null or raw text where an order has a parsed value.
 */
type Answer = Partial<Record<keyof RampOrder, unknown>>;

/** `said` is what MoonPay's page said when it came back. */
function check(
  coin: CoinType,
  {
    address = sampleAddresses[coin.name],
    answer = {},
    said = null,
    amount = '0.5',
  }: {
    address?: string;
    answer?: Answer;
    said?: Record<string, string> | null;
    amount?: string;
  },
) {
  // The same `amount` goes into the record and the sale, so the two sides agree unless `answer` or
  // `said` overrides one of them.
  const record = sampleRampOrder(coin, { amount });
  const [asset] = RampAssets.assetsFor(coin);
  if (!asset) {
    throw new Error('Nothing is sold there');
  }
  // Null stays null, as when the page was closed early. Otherwise the fields pass through a real
  // query string, so the parsing of `RampReturn` is tested along with the check.
  const result = said && RampReturn.fromUri(new URL(`https://wallet.example/?${new URLSearchParams(said)}`));
  return checkSellDeposit(
    { asset, coin, amount, code: record.code, result },
    rampOrderAnswer(record, address, answer),
  );
}

const { bitcoin, bitcoinCash, ethereum, tron } = CoinType;
const [btc, bch, eth, trx] = [bitcoin, bitcoinCash, ethereum, tron].map(
  ({ name }) => sampleAddresses[name],
) as [string, string, string, string];
/**
 * The same address without its prefix, for cases where the two sides write it differently.
 */
const bare = bch.replace('bitcoincash:', '');

test('what fits the sale is paid to the address that MoonPay named, and it is known who compared it', async () => {
  // "0.50" comes back as "0.5", and with the 18 decimals of ether that is 5 × 10^17 atomic units.
  // Without a word from the page the deposit still passes, but is marked as not compared.
  expect(await check(ethereum, { amount: '0.50' })).toMatchObject({
    ok: true,
    value: { address: eth, amount: { text: '0.5' }, atomicAmount: 5n * 10n ** 17n, isAddressCompared: false },
  });
  const said = {
    depositWalletAddress: eth.toLowerCase(),
    baseCurrencyAmount: '0.500',
    baseCurrencyCode: 'ETH',
  };
  // Lower case in the address and a trailing zero in the amount don't count as differences.
  expect(await check(ethereum, { said })).toMatchObject({ ok: true, value: { isAddressCompared: true } });
});

// Case matters for some address formats and not for others. The second Bitcoin row differs from
// its partner in one letter's case alone and must fail.
test.each([
  [bitcoin, btc, btc.toUpperCase(), true],
  [bitcoin, '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', '1bvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', false],
  [tron, trx, trx.toLowerCase(), false],
  [bitcoinCash, bch, bare, true],
  [bitcoinCash, bare, bch, true],
])('%s: %s and %s are one address: %s', async (coin, address, depositWalletAddress, isSame) => {
  const checked = await check(coin, { address, said: { depositWalletAddress } });
  expect(checked.ok).toBe(isSame);
});

test('Bitcoin Cash is paid in the form that its wallet takes', async () => {
  expect(await check(bitcoinCash, { address: bare })).toMatchObject({ value: { address: bch } });
});

// The shortened address fails though the page said nothing, because it can't be read at all. In
// the last two rows both sides agree on the amount, so the refusal comes from the conversion to
// atomic units: nine decimals are one too many for Bitcoin, and zero pays nothing.
test.each<[CoinType, Parameters<typeof check>[1], string, string]>([
  [ethereum, { answer: { deposit: null } }, 'address', 'No verified deposit'],
  [ethereum, { answer: { deposit: { address: eth, tag: '7' } } }, 'tag', 'The deposit asks for a tag'],
  [ethereum, { said: { depositWalletAddressTag: '7' } }, 'tag', 'The deposit asks for a tag'],
  [ethereum, { answer: { cryptoCode: 'usdt' } }, 'currency', 'The deposit is for usdt, not eth'],
  [ethereum, { said: { baseCurrencyCode: 'btc' } }, 'currency', 'The deposit is for btc, not eth'],
  [
    ethereum,
    { address: eth.slice(0, -1) },
    'address',
    'The deposit address does not match the one MoonPay showed',
  ],
  [
    ethereum,
    { said: { depositWalletAddress: `0x${'1'.repeat(40)}` } },
    'address',
    'The deposit address does not match the one MoonPay showed',
  ],
  [
    bitcoinCash,
    { address: bch.replace('qr', 'QR') },
    'address',
    'The deposit address does not match the one MoonPay showed',
  ],
  [
    ethereum,
    { answer: { cryptoAmount: '0.6' } },
    'amount',
    'The deposit amount does not match the amount entered',
  ],
  [
    ethereum,
    { answer: { cryptoAmount: null } },
    'amount',
    'The deposit amount does not match the amount entered',
  ],
  [
    ethereum,
    { said: { baseCurrencyAmount: '0.6' } },
    'amount',
    'The deposit amount does not match the amount entered',
  ],
  [
    ethereum,
    { said: { baseCurrencyAmount: 'half' } },
    'amount',
    'The deposit amount does not match the amount entered',
  ],
  [bitcoin, { amount: '0.123456789' }, 'amount', 'The deposit amount is not a BTC amount'],
  [bitcoin, { amount: '0' }, 'amount', 'The deposit amount is not a BTC amount'],
])('on %s nothing is paid for %j', async (coin, sale, mismatch, message) => {
  expect(await check(coin, sale)).toMatchObject({ ok: false, failure: { mismatch, message } });
});
