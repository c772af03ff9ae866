/*
 * Checks the order in which payouts on Ethereum are offered, and that typed amounts and contract
 * units are rounded up to the places that can be ordered.
 */
import { expect, test } from 'vitest';
import { PrivatePayPayout } from './private_pay_payout';

const payout = (key: string) => PrivatePayPayout.byKey(key) ?? expect.fail(key);

test('a payee on Ethereum chooses among what the bridge pays out there', () => {
  expect(PrivatePayPayout.onEthereum.map(({ key }) => key).join(' ')).toBe(
    'USDT:ETH USDC:ETH DAI:ETH ETH:ETH WBTC:ETH CBBTC:ETH PAXG:ETH AUSD:ETH EURC:ETH WM:ETH RLUSD:ETH USDE:ETH BOLD:ETH FRAX:ETH USD0:ETH EIGEN:ETH USDU:ETH',
  );
});

// Digits past the last place raise it by one: "2.5000001" USDT keeps 2_500_000 at 6 places, and
// the 1 left over makes it 2_500_001n.
test.each([
  ['USDT:ETH', '12', 12_000_000n],
  ['USDT:ETH', '2.5000001', 2_500_001n],
  ['ETH:ETH', '1.234567891', 1_234_567_900_000_000_000n],
  // The swap list counts 18 places of it, its contract 6.
  ['EURC:ETH', '1.0000001', 1_000_001_000_000_000_000n],
  ['XMR:XMR', '.5', 500_000_000_000n],
  ['BTC:BTC', '.', null],
  ['BTC:BTC', '', null],
  ['BTC:BTC', '1,5', null],
])('%s: %j is never less than it says', (key, text, amount) => {
  expect(payout(key).amountFromDecimal(text)).toBe(amount);
});

test('what a contract counts becomes no less either, and is written as it would be typed', () => {
  const dai = payout('DAI:ETH');
  // DAI's contract counts 18 places and 8 can be ordered: divided by 10 ** 10 and rounded up, this
  // gives 100_000_001 input units.
  const amount = dai.amountFromTokenUnits(10n ** 18n + 1n);
  expect(dai.inputFor(amount)).toBe('1.00000001');
  expect(payout('EURC:ETH').inputFor(payout('EURC:ETH').amountFromTokenUnits(1_500_000n))).toBe('1.5');
});
