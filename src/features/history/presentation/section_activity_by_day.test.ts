import { expect, test } from 'vitest';
import { groupActivity } from '#/core/wallet/group_activity';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { activityDayLabel } from '#/design_system/figures/activity_time';
import { ActivityDayHeaderEntry, sectionActivityByDay } from './section_activity_by_day';

const now = new Date(2026, 2, 10, 12);
const transfer = (txId: string, timestamp: Date, confirmations = 1) =>
  new WalletTransfer({ txId, assetId: '', amount: 1n, incoming: true, confirmations, timestamp });

test('rows keep their order below the days; what is unconfirmed or has no time is of today', () => {
  const entries = sectionActivityByDay(
    groupActivity([
      transfer('late', new Date(2026, 2, 10, 1)),
      transfer('old', new Date(2026, 2, 9, 23)),
      transfer('stuck', new Date(2026, 1, 1), 0),
      transfer('older', new Date(2026, 2, 9, 1)),
      transfer('timeless', new Date(0)),
    ]),
    now,
  );
  const texts = entries.map((entry) =>
    entry instanceof ActivityDayHeaderEntry ? activityDayLabel(entry.day, now) : entry.item.transfer.txId,
  );
  expect(texts).toEqual([
    ...['Today', 'late'],
    ...['Yesterday', 'old'],
    ...['Today', 'stuck'],
    ...['Yesterday', 'older'],
    ...['Today', 'timeless'],
  ]);
});
