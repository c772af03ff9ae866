import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { WalletException } from '../../../error/exceptions';
import type { FeedPage } from '../../history/feed_buffer';
import { TronActivity } from './tron_activity';
import type { TronHistorySource, TronTxRecord } from './tron_history_records';
import { TronHistoryUnavailableException } from './tron_history_unavailable_exception';

const indexerPage = 50;

/** An account with so many payments, of which one in `shownEach` is no dust. */
function activityOf({ count, shownEach = 1 }: { count: number; shownEach?: number }) {
  const txs = Array.from({ length: count }, (_, index): TronTxRecord => {
    const isShown = index % shownEach === 0;
    return {
      txId: `${index}`,
      type: 'TransferContract',
      owner: 'you',
      to: 'me',
      amount: isShown ? 1_000_000n + BigInt(index) : 1n,
      fee: 0n,
      blockNumber: count - index,
      timestampMs: (count - index) * 3_000,
      isSuccess: true,
      internalIn: new Map(),
    };
  });
  const asked: string[] = [];
  const source: TronHistorySource & { isDown: boolean } = {
    isDown: false,
    async transactions(_address: string, cursor: string | null = null): Promise<FeedPage<TronTxRecord>> {
      asked.push(`txs ${cursor}`);
      if (source.isDown) {
        throw new TronHistoryUnavailableException('down');
      }
      const end = Number(cursor ?? 0) + indexerPage;
      return { records: txs.slice(end - indexerPage, end), fingerprint: end < count ? `${end}` : null };
    },
    async tokenTransfers() {
      asked.push('tokens');
      return { records: [], fingerprint: null };
    },
  };
  const clock = new FakeClock();
  const balances = { movedAt: null as number | null };
  const activity = new TronActivity({
    clock,
    historySource: source,
    payments: { all: [], rows: [], onListed: () => {} },
    balancesMovedAt: () => balances.movedAt,
    onTokenFound: () => {},
    view: (address) => ({
      address,
      headNumber: count,
      headTimeMs: 0,
      hidesDust: true,
      hidesUnknownTokens: true,
      tokens: new Map(),
    }),
  });
  return { activity, asked, balances, clock, source, txs };
}

test.each([
  { count: 0, shownEach: 1 },
  { count: 95, shownEach: 1 },
  // Six pages of the indexer give six rows: each page is short, and none is the last one.
  { count: 1_000, shownEach: 50 },
])(
  'all of $count payments are reached, of which one in $shownEach is shown',
  async ({ count, shownEach }) => {
    const { activity } = activityOf({ count, shownEach });
    const seen: string[] = [];
    for (let offset = 0; ; offset += 10) {
      const { hasOlder, transfers } = await activity.page('me', offset);
      seen.push(...transfers.map(({ txId }) => txId));
      if (!hasOlder) {
        break;
      }
    }
    const shown = Array.from({ length: Math.ceil(count / shownEach) }, (_, index) => `${index * shownEach}`);
    expect(seen).toEqual(shown);
  },
);

test('the newest page is read anew only when something may have changed', async () => {
  const { activity, asked, balances, clock } = activityOf({ count: 5 });
  const readsAnew = async () => {
    asked.length = 0;
    await activity.page('me', 0);
    return asked.length > 0;
  };
  expect(await readsAnew()).toBe(true);
  clock.advance(100_000);
  expect(await readsAnew()).toBe(false);
  balances.movedAt = clock.elapsed() - 30_000;
  expect(await readsAnew()).toBe(true);
  clock.advance(30_000);
  expect(await readsAnew()).toBe(false);
  clock.advance(90_000);
  expect(await readsAnew()).toBe(true);
});

test('while the indexer is down, the first page stays as it was, and says so', async () => {
  const { activity, clock, source } = activityOf({ count: 60 });
  source.isDown = true;
  await expect(activity.page('me', 0)).rejects.toEqual(
    new WalletException('TRON history is unavailable right now'),
  );
  source.isDown = false;
  const before = await activity.page('me', 0);
  source.isDown = true;
  clock.advance(120_000);
  expect(await activity.page('me', 0)).toEqual({ ...before, isOutdated: true });
  await expect(activity.page('me', 50)).rejects.toThrow('TRON history is unavailable right now');
});
