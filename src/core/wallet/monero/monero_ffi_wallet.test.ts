import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { AppLogger } from '../../utils/logger';
import { NoSendOptions } from '../chain_send_options';
import { Node } from '../node';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  NotConnectedSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../sync_status';
import { MoneroEngines } from './monero_engines';
import { MoneroFfiWallet } from './monero_ffi_wallet';
import { moneroTransferOf } from './monero_transfers_page';
import { FakeMoneroEngine } from './testing/fake_monero_engine';

const path = '/support/wallet_monero_1';

let engine: FakeMoneroEngine;
let files: FakeFileSystem;
let warnings: string[];
const nodeFailover = vi.fn();
const nodeHealthCheck = vi.fn();

beforeEach(async () => {
  vi.useFakeTimers();
  warnings = [];
  AppLogger.init(({ level, message }) => level === 'warning' && warnings.push(message));
  nodeFailover.mockReset().mockResolvedValue(null);
  nodeHealthCheck.mockReset().mockResolvedValue(true);
  engine = new FakeMoneroEngine();
  files = new FakeFileSystem();
  await files.writeText(`${path}.keys`, 'keys');
});
afterEach(() => {
  AppLogger.init();
  vi.useRealTimers();
});

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

function newWallet({ offline = false } = {}): MoneroFfiWallet {
  return new MoneroFfiWallet(
    { path, password: 'a password' },
    {
      engines: new MoneroEngines(engine.engines),
      files,
      clock: { now: () => Date.now(), elapsed: () => performance.now() },
      nodeUrl: 'https://first.test:443',
      nodeFailover,
      nodeHealthCheck,
      offline,
    },
  );
}

/** A wallet in the middle of its scan. */
async function syncing(): Promise<MoneroFfiWallet> {
  Object.assign(engine.answers, { connected: 1, daemonBlockChainHeight: 900, blockChainHeight: 100 });
  const wallet = newWallet();
  await wallet.open();
  await wallet.startSync();
  await pass(2_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncingSyncStatus);
  return wallet;
}

function loseDaemon(): void {
  Object.assign(engine.answers, { connected: 0, daemonBlockChainHeight: 0 });
}

const boundNodes = () => engine.valuesOf('init').map(([, address]) => address);

test('a scan is followed to its end, which three readings have to confirm', async () => {
  const wallet = await syncing();
  expect(boundNodes()).toEqual(['first.test:443']);
  expect(wallet.currentSyncStatus).toMatchObject({ current: 100, target: 900 });
  expect(wallet.isRestoreScanActive).toBe(true);
  engine.answers.synchronized = true;
  await pass(4_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncingSyncStatus);
  await pass(2_000);
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
  expect(wallet.hasSyncedThisSession).toBe(true);
  expect(engine.valuesOf('store')).toHaveLength(1);
});

test('a daemon that is silent for a moment does not unsettle the scan that people see', async () => {
  const wallet = await syncing();
  loseDaemon();
  await pass(27_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncingSyncStatus);
  await pass(3_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(ConnectingSyncStatus);
});

test('three failed polls lead to another node, and to none twice', async () => {
  const wallet = await syncing();
  nodeFailover.mockResolvedValue('https://second.test:443');
  engine.failNext('blockChainHeight', new Error('a fault'), 3);
  await pass(4_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncingSyncStatus);
  const statuses: unknown[] = [];
  wallet.syncStatus.listen((status) => statuses.push(status));
  await pass(2_000);
  expect(statuses[0]).toEqual(new FailedSyncStatus('Something went wrong while the wallet was syncing.'));
  expect(nodeFailover).toHaveBeenCalledWith('https://first.test:443', new Set(['first.test:443']));
  expect(boundNodes()).toEqual(['first.test:443', 'second.test:443']);
  engine.failNext('blockChainHeight', new Error('a fault'), 3);
  await pass(6_000);
  expect(nodeFailover).toHaveBeenLastCalledWith(
    'https://second.test:443',
    new Set(['first.test:443', 'second.test:443']),
  );
});

test('a node that answers although its daemon seems lost is asked every 30 s and left after 120 s', async () => {
  await syncing();
  loseDaemon();
  await pass(50_000);
  expect(nodeHealthCheck).toHaveBeenCalledTimes(1);
  await pass(50_000);
  expect(nodeHealthCheck).toHaveBeenCalledTimes(3);
  expect(nodeFailover).not.toHaveBeenCalled();
  await pass(20_000);
  expect(warnings).toContain(
    'Monero node failover: leaving first.test — daemon unhealthy for 120s (backstop)',
  );
  // There is no other node, so the same one is tried again.
  expect(boundNodes()).toEqual(['first.test:443', 'first.test:443']);
});

test('a node that is out of reach is left after 30 s', async () => {
  await syncing();
  loseDaemon();
  nodeHealthCheck.mockResolvedValue(false);
  nodeFailover.mockResolvedValue('https://second.test:443');
  await pass(32_000);
  expect(boundNodes()).toEqual(['first.test:443', 'second.test:443']);
});

test('a scan that stands still goes on with another node, but not with a new one every two minutes', async () => {
  await syncing();
  nodeFailover.mockResolvedValueOnce('https://second.test:443').mockResolvedValue('https://third.test:443');
  await pass(120_000);
  expect(boundNodes()).toEqual(['first.test:443', 'second.test:443']);
  await pass(170_000);
  expect(nodeFailover).toHaveBeenCalledTimes(1);
  await pass(12_000);
  expect(boundNodes().at(-1)).toBe('third.test:443');
});

test('a node that the user chose meanwhile is not left again', async () => {
  const wallet = await syncing();
  const search = Promise.withResolvers<string>();
  nodeFailover.mockReturnValue(search.promise);
  await pass(120_000);
  expect(nodeFailover).toHaveBeenCalledOnce();
  await wallet.connectToNode(new Node({ address: 'https://own.test:443', state: 'disconnected' }));
  search.resolve('https://second.test:443');
  await pass(2_000);
  expect(boundNodes()).toEqual(['first.test:443', 'own.test:443']);
});

test('what the old node said last does not count against the new one', async () => {
  const wallet = await syncing();
  const late = engine.holdNext('daemonBlockChainHeight');
  engine.answerNext('daemonBlockChainHeight', 5);
  await pass(8_000);
  await wallet.connectToNode(new Node({ address: 'https://own.test:443', state: 'disconnected' }));
  late.resolve();
  await pass(2_000);
  expect(wallet.currentSyncStatus).toMatchObject({ current: 100, target: 900 });
});

test('when the engine has ended, the polls end and people are told', async () => {
  const wallet = await syncing();
  engine.engines.processes[0]?.crash();
  await pass(2_000);
  expect(wallet.currentSyncStatus).toStrictEqual(
    new EngineStoppedSyncStatus('The wallet engine has stopped; the wallet must be opened again'),
  );
  const { length } = engine.calls;
  await pass(300_000);
  expect(engine.calls).toHaveLength(length);
  expect(nodeFailover).not.toHaveBeenCalled();
});

test('in the background nothing is asked, and the time there counts for nothing', async () => {
  const wallet = await syncing();
  await wallet.pauseSync();
  const { length } = engine.calls;
  await pass(600_000);
  expect(engine.calls).toHaveLength(length);
  await wallet.resumeSync();
  await pass(60_000);
  expect(nodeFailover).not.toHaveBeenCalled();
});

test('an offline wallet never asks for a node', async () => {
  const wallet = newWallet({ offline: true });
  await wallet.restore({ seed: 'a seed', passphrase: 'an offset', restoreHeight: 5 });
  expect(engine.valuesOf('recoveryWallet')).toEqual([[path, 'a password', 'a seed', 5, 'an offset']]);
  await wallet.startSync();
  await wallet.pauseSync();
  await wallet.resumeSync();
  await pass(10_000);
  expect(wallet.currentSyncStatus).toBe(NotConnectedSyncStatus.instance);
  expect(engine.valuesOf('init')).toEqual([]);
});

test('a restored wallet has its node at once', async () => {
  const wallet = newWallet();
  await wallet.restore({ seed: 'a seed', passphrase: '' });
  await wallet.startSync();
  expect(boundNodes()).toEqual(['first.test:443']);
  expect(engine.valuesOf('startRefresh')).toHaveLength(1);
});

test('the wallet is closed once, and nothing comes after', async () => {
  const wallet = await syncing();
  await Promise.all([wallet.close(), wallet.closeForSwitch()]);
  expect(engine.valuesOf('closeWallet')).toHaveLength(1);
  await wallet.startSync();
  await wallet.resumeSync();
  await pass(10_000);
  expect(engine.calls.at(-1)).toEqual(['closeWallet', 1]);
  expect(wallet.hasSyncedThisSession).toBe(false);
});

test('only XMR can be sent', async () => {
  const wallet = newWallet();
  await wallet.open();
  const asset = nativeAsset(CoinType.zano);
  const refusal = `MoneroFfiWallet cannot send ${asset.id}`;
  const order = { amount: 5n, destination: '4…', comment: '', options: NoSendOptions.instance };
  await expect(wallet.submitTransfer({ ...order, assetId: asset.id, fee: 0n })).rejects.toThrow(refusal);
  await expect(wallet.buildRatePricedTransfer({ ...order, asset, feeRate: 0 })).rejects.toThrow(refusal);
  expect(engine.valuesOf('createTransaction')).toEqual([]);
  expect(await wallet.submitTransfer({ ...order, assetId: 'monero:native', fee: 0n })).toBe('ab');
});

test('after a payment those who show the wallet are called to read it anew', async () => {
  const wallet = await syncing();
  engine.answers.synchronized = true;
  await pass(6_000);
  const order = { amount: 5n, asset: nativeAsset(CoinType.monero), destination: '4…', feeRate: 0 };
  const pending = await wallet.buildRatePricedTransfer(order);
  const statuses: SyncStatus[] = [];
  wallet.syncStatus.listen((status) => statuses.push(status));
  const sending = engine.holdNext('send');
  const sent = pending.commit();
  await pass(4_000);
  expect(statuses).toEqual([]);
  sending.resolve();
  await sent;
  expect(statuses).toEqual([SyncedSyncStatus.withNews]);
});

test('a payment that people turn away from is freed in the engine', async () => {
  const wallet = newWallet();
  await wallet.open();
  const order = { amount: 5n, asset: nativeAsset(CoinType.monero), destination: '4…', feeRate: 0 };
  const pending = await wallet.buildRatePricedTransfer(order);
  await pending.discard();
  expect(engine.valuesOf('pendingDiscard')).toEqual([[7]]);
});

test('a payment to oneself has cost its fee', async () => {
  const sent = { hash: 'tx', fee: 3n, incoming: false, confirmations: 1, timestamp: 1 };
  const [own, other] = [0n, 5n].map((amount) => moneroTransferOf({ ...sent, amount }));
  expect(own).toMatchObject({ amount: 0n, feeAtomic: 3n, purpose: 'selfTransfer' });
  expect(other).toMatchObject({ amount: 5n, feeAtomic: null, purpose: null });
});

test('the history is given in pages of ten, newest first', async () => {
  engine.answers.history = Array.from({ length: 15 }, (_, timestamp) => ({
    hash: `tx${timestamp}`,
    amount: 1n,
    fee: 0n,
    incoming: true,
    confirmations: 1,
    timestamp,
  }));
  const wallet = newWallet();
  await wallet.open();
  const page = async (offset: number) => {
    const { transfers, hasOlder } = await wallet.getTransfersPage({ limit: 10, offset });
    return [transfers.map(({ txId }) => txId), hasOlder];
  };
  expect(await page(0)).toMatchObject([{ 0: 'tx14', length: 10 }, true]);
  expect(await page(10)).toEqual([['tx4', 'tx3', 'tx2', 'tx1', 'tx0'], false]);
  expect(await page(20)).toEqual([[], false]);
});
