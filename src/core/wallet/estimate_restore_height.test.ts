import { expect, test } from 'vitest';
import { estimateMoneroRestoreHeight, newMoneroWalletScanStart } from './estimate_monero_restore_height';
import {
  correctedZcashStart,
  estimateZcashRestoreHeight,
  latestZcashHeight,
  zcashStartWithoutTip,
} from './estimate_zcash_restore_height';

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

test('a wallet that is made without a server is scanned from a week before', () => {
  expect(newMoneroWalletScanStart(new Date('2026-08-15'))).toBe(3_735_223 + 720 - 2880);
  expect(zcashStartWithoutTip(new Date('2026-08-05'))).toBe(3_428_143 + 1152 - 3456);
});

const tip = 3_600_000;
const ofFirstWallets = 3_381_165;
test.each([
  { lead: 1153, isSure: false, isRestored: false, expected: ofFirstWallets },
  { lead: 1152, isSure: false, isRestored: false, expected: null },
  { lead: 49, isSure: true, isRestored: false, expected: ofFirstWallets },
  { lead: 48, isSure: true, isRestored: false, expected: null },
  { lead: 49, isSure: true, isRestored: true, expected: 419_200 },
])('a start $lead blocks ahead becomes $expected', ({ lead, expected, ...rest }) => {
  expect(correctedZcashStart({ start: tip + lead, tip, ...rest })).toBe(expected);
});

test('since its upgrade the Zcash chain can have three times as many new blocks', () => {
  const upgrade = new Date('2026-11-08');
  expect(latestZcashHeight(upgrade)).toBe(estimateZcashRestoreHeight(upgrade));
  const later = new Date('2026-12-08');
  expect(latestZcashHeight(later) - latestZcashHeight(new Date('2026-12-07'))).toBe(3 * 1152);
});
