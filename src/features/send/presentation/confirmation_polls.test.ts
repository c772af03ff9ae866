import { expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { ok, type Result } from '#/core/error/result';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import type { TransfersPage } from '#/core/wallet/wallet_capabilities';
import { type TransferPurpose, WalletTransfer } from '#/core/wallet/wallet_transfer';
import { ConfirmationPolls } from './confirmation_polls';
import { SendState } from './send_state';

const coin = CoinType.monero;
const assetId = nativeAsset(coin).id;

function page(counts: Record<string, number>, purpose: TransferPurpose | null = null): Result<TransfersPage> {
  const transfers = Object.entries(counts).map(
    ([txId, confirmations]) =>
      new WalletTransfer({
        txId,
        assetId,
        confirmations,
        amount: 1n,
        incoming: false,
        timestamp: new Date(0),
        purpose,
      }),
  );
  return ok({ transfers, hasOlder: false });
}

function start(call: () => Promise<Result<TransfersPage>>, txHash: string) {
  let state = SendState.initial({
    asset: nativeAsset(coin),
    coin,
    amountDenomination: 'crypto',
    hasSyncedOnce: true,
    syncStatus: SyncedSyncStatus.instance,
  }).copyWith({ status: 'success', txHash });
  const send = {
    get state() {
      return state;
    },
    change: (changes: Partial<SendState>) => {
      state = state.copyWith(changes);
    },
  };
  const polls = new ConfirmationPolls({
    getTransactions: { call },
    clock: { now: () => 0 },
    onDue: () => void polls.look(send),
  });
  return { polls, send };
}

test('a payment that the chain undid is no success, however often it is confirmed', async () => {
  const { polls, send } = start(
    vi.fn(async () => page({ a: 12 }, 'failed')),
    'a',
  );
  await polls.look(send);
  expect([send.state.hasFailed, send.state.confirmations]).toEqual([true, null]);
});

test('a payment in several parts is as far as the last of them, and no late answer takes that back', async () => {
  vi.useFakeTimers();
  const call = vi.fn(async () => page({ a: 12 }));
  const { polls, send } = start(call, 'a;b');
  polls.start(coin);
  await vi.advanceTimersByTimeAsync(0);
  expect(send.state.confirmations).toBe(12);

  const late = Promise.withResolvers<Result<TransfersPage>>();
  call.mockReturnValueOnce(late.promise).mockResolvedValue(page({ a: 12, b: 10 }));
  await vi.advanceTimersByTimeAsync(30_000);
  late.resolve(page({ a: 11, b: 9 }));
  await vi.advanceTimersByTimeAsync(0);
  expect(send.state.confirmations).toBe(9);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(send.state.confirmations).toBe(10);
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});
