/*
 * Checks the phase and the remaining times of an incoming payment for several coins and
 * confirmations.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { ArrivalProgress } from './arrival_progress';

// Times are in seconds here, in milliseconds in the class. With -1 confirmations a payment counts
// as having none.
test.each([
  [CoinType.bitcoin, 0, 'confirming', 600, 3600],
  [CoinType.bitcoin, 3, 'spendable', 0, 1800],
  [CoinType.bitcoin, 7, 'settled', 0, 0],
  [CoinType.bitcoinCash, 0, 'settled', 0, 0],
  [CoinType.monero, -1, 'confirming', 1200, 1200],
])('%s with %d confirmations is %s', (coin, confirmations, phase, untilSpendable, untilFinal) => {
  const arrival = ArrivalProgress.of(confirmations, coin);
  expect(arrival).toMatchObject({
    phase,
    untilSpendable: untilSpendable * 1000,
    untilFinal: untilFinal * 1000,
  });
});
