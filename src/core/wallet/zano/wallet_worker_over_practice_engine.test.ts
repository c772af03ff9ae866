/*
 * Runs `WalletWorker` over an `EngineGate` linked to a locally started host, so that wallet files
 * and engine calls pass through that host. Each test gets its own host and gate. The workers
 * within a test share the gate, so one must be closed before the next takes the engine, and a
 * closed worker is replaced, not used again.
 */
import { setImmediate } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HostEngines } from '#/platform/engines/host_engines';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { fundAddress } from '../../../../host/engines/zano/fund_address';
import type { PracticeSettings } from '../../../../host/engines/zano/practice_settings';
import { type LocalHost, startLocalHost } from '../../../../host/testing/local_host';
import { RpcException, WalletClosedException } from '../../error/exceptions';
import { EngineGate } from './engine_gate';
import { parseRecentTransfers } from './parse_recent_transfers';
import { buildTransferParams } from './transfer_params';
import { extractSeed } from './wallet_replies';
import { WalletWorker } from './wallet_worker';
import { ZanoRecentTxsFetcher } from './zano_recent_txs_fetcher';

const inForeground = { budgetMs: 8_000, isPaused: false };

let host: LocalHost;
let gate: EngineGate;
beforeEach(async () => {
  host = await startLocalHost();
  const link = await host.connect();
  gate = new EngineGate({ engines: new HostEngines(link), files: new HostFileSystem(link) });
});
afterEach(() => host.stop());

function configure(settings: PracticeSettings): Promise<unknown> {
  return host.control('engines.configure', { engine: 'zano', settings });
}

/**
 * Needs a worker that holds a wallet: both calls ask the gate for its handle. The node is bound
 * before the refresh loop starts.
 */
async function startSync(worker: WalletWorker): Promise<void> {
  await worker.resetConnectionUrl('https://node.test');
  await worker.runWallet();
}

async function addressOf(worker: WalletWorker): Promise<string> {
  const { wi } = await worker.getWalletInfo();
  return (wi as { address: string }).address;
}

test('a new wallet pays, and comes back from its phrase', async () => {
  const first = new WalletWorker(gate);
  const wallet = { path: '/support/wallet_zano_1', password: 'a password' };
  const seed = await first.generate(wallet);
  await startSync(first);
  const address = await addressOf(first);
  await fundAddress(host.dataFolder, address, '5', 'ZANO');
  const order = { amount: 7n, assetId: '', comment: 'rent', destination: address, fee: 10_000_000_000n };
  const { tx_hash: txId } = await first.invoke('transfer', buildTransferParams(order));
  const page = await new ZanoRecentTxsFetcher().fetchPage(first, { count: 10, offset: 0 });
  const transfers = parseRecentTransfers(page, { tip: 1, hideDust: false });
  expect(transfers[0]).toMatchObject({ txId, comment: 'rent', feeAtomic: order.fee, confirmations: 0 });
  expect(extractSeed(await first.getRestoreInfo(''))).toBe(seed);
  // 2^62 still fits in a signed 64-bit integer but is far more than the funded amount, so the
  // refusal comes as the engine's `RpcException`.
  const tooMuch = buildTransferParams({ ...order, amount: 2n ** 62n });
  await expect(first.invoke('transfer', tooMuch)).rejects.toThrow(RpcException);
  await first.close(inForeground);

  const second = new WalletWorker(gate);
  await second.restore({ path: '/support/wallet_zano_2', password: 'another', seed, passphrase: '' });
  expect(await addressOf(second)).toBe(address);
  await second.close(inForeground);
  const third = new WalletWorker(gate);
  await third.open(wallet);
  expect(await addressOf(third)).toBe(address);
});

test('a wallet that scans without end is closed by a reset, and the next one opens', async () => {
  await configure({ scanSpeed: 0 });
  const first = new WalletWorker(gate);
  const seed = await first.generate({ path: '/support/wallet_zano_1', password: 'a password' });
  await first.close(inForeground);
  const worker = new WalletWorker(gate);
  const wallet = { path: '/support/wallet_zano_2', password: 'a password' };
  await worker.restore({ ...wallet, seed, passphrase: '' });
  await startSync(worker);
  // The `catch` is attached at once, so that a rejection during the close is a value to check
  // later and not an unhandled one.
  const parked = worker.getWalletInfo().catch((error) => error);
  expect(await worker.getWalletStatus()).toMatchObject({ is_in_long_refresh: true });

  // Only these two timers are faked. The link to the host and `setImmediate` go on in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const closing = worker.close(inForeground);
  // Lets `close` reach its wait for the parked call, whose timer must exist before the clock is
  // moved.
  await setImmediate();
  vi.advanceTimersByTime(2_000);
  // The reset still has to go through the host, so real timers are back before the close is
  // awaited.
  vi.useRealTimers();
  await closing;
  // Even an answer that the reset lets through is refused, since `close` has already marked the
  // worker as closing.
  expect(await parked).toBeInstanceOf(WalletClosedException);
  await new WalletWorker(gate).open(wallet);
});
