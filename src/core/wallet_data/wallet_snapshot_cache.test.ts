import { afterEach, expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { Asset } from '../assets/asset';
import { AssetBalance } from '../assets/asset_balance';
import { AppLogger } from '../utils/logger';
import { WalletTransfer } from '../wallet/wallet_transfer';
import { dropPreRollbackSnapshots } from './drop_pre_rollback_snapshots';
import { WalletSnapshotCache } from './wallet_snapshot_cache';

const transfer = new WalletTransfer({
  txId: 't0',
  assetId: '',
  amount: 12345678901234567890n,
  incoming: true,
  confirmations: 3,
  timestamp: new Date('2026-01-02T03:04:05.678Z'),
});

afterEach(() => AppLogger.init());

function setUp() {
  const preferences = new FakePreferences();
  const clock = new FakeClock();
  return { preferences, clock, cache: new WalletSnapshotCache(preferences, clock) };
}

test('balances come back as they were saved', async () => {
  const { preferences, cache } = setUp();
  const asset = new Asset({
    id: 'ethereum:0x1',
    ticker: 'T',
    name: 'Token',
    decimals: 18,
    chain: 'ethereum',
    network: 'mainnet',
    contract: '0x1',
  });
  const balance = new AssetBalance({ asset, total: 12345678901234567890n, unlocked: 0n });
  await cache.saveBalances('w', new Map([[asset.id, balance]]));
  expect(preferences.getString('wallet_snapshot_balances_w')).toBe(
    '[{"id":"ethereum:0x1","ticker":"T","name":"Token","decimals":18,"chain":"ethereum","network":"mainnet",' +
      '"contract":"0x1","total":"12345678901234567890","unlocked":"0"}]',
  );
  expect(cache.readBalances('w')).toEqual(new Map([[asset.id, balance]]));
  expect(cache.readBalances('other')).toBeNull();
});

test('the newest 30 transfers come back without their comments', async () => {
  const { preferences, cache } = setUp();
  const full = transfer.copyWith({ feeAtomic: 7n, privacy: 'shielded', purpose: 'stakeWithdrawal' });
  const rest = Array.from({ length: 44 }, (_, index) => transfer.copyWith({ txId: `t${index}` }));
  await cache.saveTransfers('w', [full.copyWith({ comment: 'rent' }), ...rest]);
  expect(cache.readTransfers('w')).toEqual([full, ...rest.slice(0, 29)]);

  await cache.saveTransfers('w', [transfer]);
  const plain =
    '{"txId":"t0","assetId":"","amount":"12345678901234567890","incoming":true,"confirmations":3,' +
    '"timestamp":"2026-01-02T03:04:05.678Z"}';
  expect(preferences.getString('wallet_snapshot_transfers_w')).toBe(`[${plain}]`);
  const odd = plain.replace('}', ',"feeAtomic":"1.5","privacy":"toString","purpose":3}');
  await preferences.setString('wallet_snapshot_transfers_w', `[${odd}]`);
  expect(cache.readTransfers('w')).toEqual([transfer]);
});

test('what can not be read is absent, and stays until the next save', async () => {
  const lines: string[] = [];
  AppLogger.init(({ level, message }) => lines.push(`${level} ${message}`));
  const { preferences, cache } = setUp();
  await preferences.setString('wallet_snapshot_balances_w', '[{"id":"a"');
  await preferences.setString('wallet_snapshot_transfers_w', '[{"txId":"t","assetId":"","amount":""}]');
  await preferences.setString(
    'wallet_snapshot_pending_clock_w',
    '{"txId":"t","confirmations":1,"since":"now"}',
  );
  expect([cache.readBalances('w'), cache.readTransfers('w'), cache.readPendingClock('w')]).toEqual([
    null,
    null,
    null,
  ]);
  expect(lines).toEqual([
    'warning WalletSnapshotCache: unreadable balances for w: FormatException: not JSON',
    'warning WalletSnapshotCache: unreadable transfers for w: FormatException: "amount" is not an amount',
    'warning WalletSnapshotCache: unreadable pending clock for w: FormatException: "since" is not a time',
  ]);
  expect(preferences.getString('wallet_snapshot_balances_w')).toBe('[{"id":"a"');
  await cache.markSynced('w');
  expect(cache.readSyncedAt('w')).toBeNull(); // Else the wallet would say that it was empty then.
});

test('the last sync is noted once a minute, also after the clock was set back', async () => {
  const { clock, cache } = setUp();
  const first = clock.now();
  const noted = async () => {
    await cache.markSynced('w');
    return Number(cache.readSyncedAt('w')) - first;
  };
  expect(cache.readSyncedAt('w')).toBeNull();
  expect(await noted()).toBe(0);
  clock.advance(59_999);
  expect(await noted()).toBe(0);
  clock.advance(1);
  expect(await noted()).toBe(60_000);
  clock.setWall(first - 1);
  expect(await noted()).toBe(-1);
});

test('the snapshots of Zano wallets are reset once', async () => {
  const { preferences, cache } = setUp();
  const fill = async (id: string) => {
    await cache.saveBalances(id, new Map());
    await cache.saveTransfers(id, []);
    await cache.markSynced(id);
    await cache.savePendingClock(id, { txId: 't', confirmations: 2, since: new Date(5) });
  };
  const contents = (id: string) => [
    cache.readBalances(id),
    cache.readTransfers(id),
    cache.readSyncedAt(id),
    cache.readPendingClock(id),
  ];
  await fill('zano_1');
  await fill('monero_1');
  const full = contents('monero_1');
  expect(full[3]).toEqual({ txId: 't', confirmations: 2, since: new Date(5) });

  expect(await dropPreRollbackSnapshots(preferences, ['zano_1'])).toBe(true);
  expect(contents('zano_1')).toEqual([null, null, null, null]);
  expect(contents('monero_1')).toEqual(full);
  await fill('zano_2');
  expect(await dropPreRollbackSnapshots(preferences, ['zano_1', 'zano_2'])).toBe(false);
  expect(contents('zano_2')).toEqual(full);
  await cache.clearPendingClock('zano_2');
  expect(cache.readPendingClock('zano_2')).toBeNull();
});
