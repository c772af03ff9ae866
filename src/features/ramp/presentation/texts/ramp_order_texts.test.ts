/*
 * Checks the wording for an order on copies of one sample sale, with a few fields changed per
 * case.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleRampOrder } from '../../testing/sample_ramp';
import { rampOrderStatus, rampRequoteMessage, rampTickerOf } from './ramp_order_texts';

const sale = sampleRampOrder(CoinType.tron);

test('a sale says what became of its coins, as far as that is known', () => {
  // Null and an empty id both read as no deposit yet, '?' as one whose outcome is unknown, and a
  // real id as sent.
  const labels = [null, '', '?', 'a1b2'].map((depositTxId) =>
    rampOrderStatus(sale.copyWith({ depositTxId })),
  );
  expect(labels).toEqual([
    'Waiting for your deposit',
    'Waiting for your deposit',
    'Deposit unconfirmed',
    'Deposit sent',
  ]);
});

test('a new price is told as far as it is known', () => {
  // Built from local time parts, as the message is formatted in the local zone: at(15) reads 3:05
  // PM wherever the test runs.
  const at = (hour: number) => new Date(2026, 11, 31, hour, 5).getTime();
  const texts = [
    sale.copyWith({ fiatAmount: 'much' }),
    sale.copyWith({ fiatAmount: '1250.5' }),
    sale.copyWith({ fiatAmount: '1250', quoteExpiresAt: at(15) }),
  ].map(rampRequoteMessage);
  // Intl may put a narrow no-break space before PM, so blanks are levelled before comparing.
  expect(texts.map((text) => text.replaceAll(/\s/g, ' '))).toEqual([
    "Accept or decline it from MoonPay's email.",
    "MoonPay now offers $1,250.50. Accept or decline it from MoonPay's email.",
    "MoonPay now offers $1,250, until 3:05 PM. Accept or decline it from MoonPay's email.",
  ]);
});

test('what is no longer traded is still named', () => {
  expect(rampTickerOf(CoinType.tron, sale.copyWith({ assetId: 'gone', code: 'usdt_sol' }))).toBe('USDT_SOL');
});
