import { beforeEach, expect, test } from 'vitest';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { CoinType } from '../coins/coin_type';
import { AppDatabase } from '../database/app_database';
import { TxCacheDataSource } from '../database/tx_cache_data_source';
import { CacheException, NetworkException } from '../error/exceptions';
import { NetworkFailure, WalletFailure } from '../error/failures';
import { fail, ok } from '../error/result';
import { SessionEngineOps } from '../session/session_engine_ops';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { WalletTransfer } from '../wallet/wallet_transfer';
import { HistoryRepositoryImpl } from './history_repository_impl';

const transfer = new WalletTransfer({
  txId: 'tx',
  assetId: 'monero:native',
  amount: 5n,
  incoming: true,
  confirmations: 1,
  timestamp: new Date(1),
});
const firstPage = { limit: 10, offset: 0 };
const changed = fail(new WalletFailure('Wallet session changed'));

let session: WalletSessionManager;
let wallet: FakeLifecycleWallet;
let cache: TxCacheDataSource;
let repository: HistoryRepositoryImpl;
beforeEach(() => {
  session = new WalletSessionManager();
  wallet = FakeLifecycleWallet.opened(CoinType.monero);
  wallet.transfers = [transfer];
  session.begin('first', wallet);
  cache = new TxCacheDataSource(new AppDatabase(new FakeDatabases(), async () => '/databases/app.db'));
  const engine = new SessionEngineOps(session);
  repository = new HistoryRepositoryImpl({ engine, cache, session, clock: { now: () => 1 } });
});

const openAnother = () => session.begin('second', FakeLifecycleWallet.opened(CoinType.zano));

test('a page is kept for its own wallet', async () => {
  expect(await repository.getTransactions(firstPage)).toEqual(ok({ transfers: [transfer], hasOlder: false }));
  expect(await cache.getTransfer('first', 'tx')).toEqual(transfer);
});

test('a page that comes when another wallet is open reaches neither its list nor the cache', async () => {
  const reading = wallet.holdNext('getTransfersPage');
  const page = repository.getTransactions(firstPage);
  openAnother();
  reading.resolve();
  expect(await page).toEqual(changed);
  expect(await cache.getTransfer('first', 'tx')).toBeNull();
  expect(await cache.getTransfer('second', 'tx')).toBeNull();
});

test('the wallet can also change while the page is kept', async () => {
  cache.upsertTransfers = async () => openAnother();
  expect(await repository.getTransactions(firstPage)).toEqual(changed);
});

test('a page that can not be kept still shows', async () => {
  cache.upsertTransfers = () => Promise.reject(new CacheException('disk full'));
  expect(await repository.getTransactions(firstPage)).toMatchObject({ ok: true });
});

test('failures say what went wrong', async () => {
  wallet.failNext('getTransfersPage', new NetworkException('no route'));
  expect(await repository.getTransactions(firstPage)).toEqual(fail(new NetworkFailure('no route')));
  wallet.failNext('getTransfersPage', new TypeError('x is null'));
  expect(await repository.getTransactions(firstPage)).toEqual(
    fail(new WalletFailure('Failed to load history: TypeError: x is null')),
  );
  session.clear();
  expect(await repository.getTransactions(firstPage)).toEqual(
    fail(new WalletFailure('No on-device wallet engine for the active session')),
  );
});
