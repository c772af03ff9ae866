import { expect, test } from 'vitest';
import { estimateMoneroRestoreHeight } from './estimate_monero_restore_height';
import { estimateZcashRestoreHeight } from './estimate_zcash_restore_height';

test.each([
  ['monero', '2010-01-01', 0],
  ['monero', '2014-04-18', 0],
  ['monero', '2014-04-19', 0],
  ['monero', '2016-01-01', 889_492],
  ['monero', '2016-03-23', 1_009_827 - 2880],
  ['monero', '2026-08-08', 3_735_223 + 720 - 2880],
  ['zcash', '2016-10-28', 419_200],
  ['zcash', '2018-10-29', 419_200],
  ['zcash', '2019-12-11', 653_600 - 3456],
  ['zcash', '2020-03-29', 778_300 - 3456],
  ['zcash', '2020-03-29T02:00+02:00', 778_300 - 3456],
  ['zcash', '2020-07-27T11:00Z', 903_000 + 13_145 - 3456],
  ['zcash', '2026-07-29', 3_428_143 + 1152 - 3456],
])('a %s wallet of %s is scanned from height %d', (coin, date, height) => {
  const estimate = coin === 'monero' ? estimateMoneroRestoreHeight : estimateZcashRestoreHeight;
  expect(estimate(new Date(date))).toBe(height);
});
