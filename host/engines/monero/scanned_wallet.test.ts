import { ed25519 } from '@noble/curves/ed25519.js';
import type { MoneroWalletFull } from 'monero-ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { KnownWallet } from './known_wallet';
import type { LibraryRequests } from './library_requests';
import { ScannedWallet } from './scanned_wallet';
import type { WalletData, WalletFiles } from './wallet_files';

const tip = 20;

/** Scans a block a second, and as the library does: it works on blocks when it has asked for more. */
class FakeLibrary {
  tip = tip;
  height = 0;
  restoreHeight = 0;
  hasDaemon = true;
  rescans = 0;
  #isStopped = false;
  readonly requests = {
    topBlock: '',
    onBlocksAsked: () => {},
    daemonHeight: async () => {
      if (!this.hasDaemon) {
        throw new Error('no daemon');
      }
      return this.tip;
    },
    reading: (read: () => unknown) => read(),
    showingWaiting: (read: () => unknown) => read(),
  };
  readonly module = { get_height: (_: unknown, tell: (height: number) => void) => tell(this.height) };

  async sync(): Promise<void> {
    if (!this.hasDaemon) {
      throw new Error('no daemon');
    }
    this.#isStopped = false;
    this.requests.onBlocksAsked();
    while (!this.#isStopped && this.height < this.tip) {
      this.requests.onBlocksAsked();
      await new Promise((resolve) => setTimeout(resolve, 1_000));
      this.height += 1;
    }
  }

  async rescanBlockchain(): Promise<void> {
    this.rescans += 1;
    this.height = this.hasDaemon ? this.restoreHeight : this.height;
    await this.sync();
  }

  async stopSyncing(): Promise<void> {
    this.#isStopped = true;
  }

  getHeight = async () => this.height;
  isDaemonSynced = async () => true;
  getRestoreHeight = async () => this.restoreHeight;
  setRestoreHeight = async (height: number) => {
    this.restoreHeight = height;
  };
  unspent: readonly string[] = [];
  getOutputs = async () => this.unspent.map((hex) => ({ getKeyImage: () => ({ getHex: () => hex }) }));
  getBalance = async () => BigInt(this.height);
  getUnlockedBalance = async () => 0n;
  getSubaddresses = async () => ['the main one'];
  getPrivateViewKey = async () => '05'.padEnd(64, '0');
  getPublicSpendKey = async () => ed25519.Point.BASE.toHex();
  getTxs = vi.fn(async (_query?: { isConfirmed?: boolean }) => []);
  getOutgoingTransfers = async () => [];
  setAttribute = async () => {};
  getData = async () => [Buffer.from('keys'), Buffer.from(`cache ${this.height}`)];
}

let library: FakeLibrary;
let wallet: ScannedWallet;
let known: Partial<KnownWallet>;
let saved: Partial<WalletData>[];

beforeEach(() => {
  vi.useFakeTimers();
  library = new FakeLibrary();
  known = {};
  saved = [];
  wallet = new ScannedWallet(
    {
      wallet: library as unknown as MoneroWalletFull,
      isRestored: false,
      requests: library.requests as unknown as LibraryRequests,
      files: { save: async (data: Partial<WalletData>) => void saved.push(data) } as unknown as WalletFiles,
      publish: (news) => {
        known = { ...known, ...news };
      },
      onTrouble: () => {},
      post: () => Promise.reject(new Error('These chains are too short for that.')),
    },
    0,
  );
});
afterEach(() => {
  vi.useRealTimers();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1_000);

test('a long scan makes way for other work and goes on after it', async () => {
  wallet.startRefresh();
  await pass(5.5);
  // What became of payments is told as of the last look at the history, not of this block.
  expect(known).toEqual({ height: 5 });
  const work = vi.fn(async () => {});
  void wallet.between(work);
  await pass(2);
  expect(work).toHaveBeenCalled();
  expect(known).toMatchObject({ synchronized: false, error: '' });
  await pass(tip);
  expect(known).toMatchObject({ height: tip, historyHeight: tip, balance: BigInt(tip), synchronized: true });
});

test('payments in blocks are read anew when the chain ends otherwise, and after a rescan', async () => {
  const reads = async () => {
    await pass(12);
    const count = library.getTxs.mock.calls.filter(([query]) => query?.isConfirmed).length;
    library.getTxs.mockClear();
    return count;
  };
  library.requests.topBlock = 'a';
  wallet.startRefresh();
  await pass(tip + 1);
  await reads();
  expect(await reads()).toBe(0);
  library.requests.topBlock = 'b'; // A block took the place of another one.
  expect(await reads()).toBe(1);
  expect(await reads()).toBe(0);
  library.height -= 1; // The block is replaced by another daemon than the one that tells of the chain's end.
  expect(await reads()).toBe(1);
  expect(await reads()).toBe(0);
  await wallet.rescan();
  await pass(tip);
  expect(await reads()).toBeGreaterThan(0);
});

test.each([
  { case: 'the next scan finds spent costs no more', unspent: ['b'], rescans: 0 },
  {
    case: 'the library still takes for unspent has it read everything anew, once',
    unspent: ['a'],
    rescans: 1,
  },
])('a refused coin that $case', async ({ rescans, unspent }) => {
  wallet.startRefresh();
  await pass(tip + 1);
  library.unspent = unspent;
  for (let time = 0; time < 2; time += 1) {
    wallet.noteDoubleSpends([{ hash: 'p', hex: '', coins: ['a'], cost: 1n }]);
    await pass(2 * tip);
    expect(library.rescans).toBe(rescans);
  }
  expect(known).toMatchObject({ height: tip, synchronized: true });
});

test('a long scan is saved on the way, the keys only when they changed', async () => {
  library.height = -60;
  wallet.startRefresh();
  await pass(50);
  expect(saved).toHaveLength(1);
  expect(saved[0]?.keys).toBeUndefined();
  wallet.pauseRefresh();
  await pass(2);
  const { height } = library;
  await pass(60);
  expect(library.height).toBe(height);
});

test('a wallet that gets no blocks any more does not count as up to date', async () => {
  wallet.startRefresh();
  await pass(tip + 1);
  expect(known.synchronized).toBe(true);
  library.hasDaemon = false;
  await pass(15);
  expect(known).toMatchObject({ synchronized: true, error: 'no daemon' });
  await pass(20);
  expect(known.synchronized).toBe(false);
});

test('a rescan that finds no daemon is made up for', async () => {
  wallet.startRefresh();
  await pass(tip + 1);
  library.hasDaemon = false;
  void wallet.rescan();
  await pass(1);
  expect(known).toMatchObject({ synchronized: false, height: 0, error: 'no daemon' });
  library.hasDaemon = true;
  await pass(15);
  expect(library.rescans).toBe(1);
  await pass(2 * tip);
  expect(library.rescans).toBe(1);
  expect(known).toMatchObject({ synchronized: true, height: tip, error: '' });
});

test.each([
  { case: 'made under a clock that is years ahead', start: 5_000_000, expected: 3_697_345 },
  { case: 'made under one that is a fortnight ahead', start: 3_697_400, expected: 3_697_345 },
  { case: 'whose daemon is a little behind', start: 3_697_380, expected: 3_697_380 },
  { case: 'that knows more than its daemon', start: 3_697_400, height: 3_697_500, expected: 3_697_400 },
])('a wallet $case scans from block $expected', async ({ start, height = 3_697_355, expected }) => {
  library.tip = 3_697_360;
  library.height = height;
  library.restoreHeight = start;
  wallet.startRefresh();
  await pass(15);
  expect(library.restoreHeight).toBe(expected);
  expect(known).toMatchObject({ refreshFrom: expected, synchronized: true });
});
