import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WalletClosedException, WalletException } from '../../error/exceptions';
import { KeyFile } from '../../keystore/key_file';
import { AppLogger } from '../../utils/logger';
import { Node } from '../node';
import {
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../sync_status';
import { zcashTestTip as tip, zcashTestAccount } from './testing/fake_zcash_engine';
import { zcashTestPath as path, zcashTestWallet } from './testing/zcash_test_wallet';
import { zcashKeyFile, zcashPayloadOf } from './zcash_key_file';

const second = 'https://second.test:443';
const database = `${path}.zec.sqlite`;
let warnings: string[];

beforeEach(() => {
  warnings = [];
  AppLogger.init(({ level, message }) => level === 'warning' && warnings.push(message));
});
afterEach(() => {
  AppLogger.init();
  vi.useRealTimers();
});

const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

/** Timers stand still from here on, because opening needs real ones. */
async function openWallet(options?: Parameters<typeof zcashTestWallet>[0]) {
  const parts = await zcashTestWallet(options);
  await parts.wallet.open();
  vi.useFakeTimers();
  const shown: string[] = [];
  parts.wallet.syncStatus.listen((status) => shown.push(describe(status)));
  return { ...parts, shown };
}

const describe = (status: SyncStatus) =>
  status instanceof SyncingSyncStatus
    ? `${status.from}…${status.current}/${status.target}`
    : status.constructor.name.replace('SyncStatus', '');

test('a new wallet has a phrase of 24 words, and whoever types it in gets the same addresses', async () => {
  const made = await zcashTestWallet();
  made.engine.answers.accounts = [];
  const phrase = await made.wallet.generate();
  expect(phrase.split(' ')).toHaveLength(24);
  const addresses = await made.wallet.receiveAddresses();
  expect([...addresses.keys()]).toEqual(['unified', 'transparent', 'sapling']);
  const [account] = made.engine.valuesOf('createAccount').flat();
  expect(account).toMatchObject({ accountIndex: 0, birthHeight: tip - 100, phrase });

  const restored = await zcashTestWallet();
  restored.engine.answers.accounts = [];
  await restored.wallet.restore({ seed: ` ${phrase.toUpperCase()}\n`, passphrase: '' });
  expect(await restored.wallet.receiveAddresses()).toEqual(addresses);
  expect(await restored.wallet.restoreHeight()).toBe(419_200);
  expect(await restored.wallet.getKeyMaterial()).toMatchObject({
    seed: phrase,
    derivation: 'zip32-account-0',
    viewKeyKind: 'unifiedFullViewingKey',
    secretViewKey: restored.engine.answers.viewingKey,
  });
});

test('a server cannot make a new wallet blind', async () => {
  const { engine, wallet } = await zcashTestWallet();
  engine.answers.accounts = [];
  engine.answers.serverInfo = { ...engine.answers.serverInfo, blockHeight: 90_000_000 };
  await wallet.generate();
  expect(await wallet.restoreHeight()).toBeLessThan(10_000_000);
});

test.each([
  [{ seed: 'abandon abandon about' }, 'That recovery phrase is not a valid Zcash (BIP39) phrase'],
  [{ derivation: { accountIndex: -1 } }, 'unrecognised Zcash derivation'],
  [{ derivation: { accountIndex: '1' } }, 'unrecognised Zcash derivation'],
  [{ derivation: { useQsk: true } }, 'unrecognised Zcash derivation'],
  [
    { derivation: { accountIndex: 1, useQsk: true } },
    'This backup uses a Zcash key derivation (ZIP 2005) that this version cannot restore',
  ],
])('a restore from %o is refused', async (given, message) => {
  const { engine, wallet } = await zcashTestWallet();
  const restore = { seed: zcashTestAccount.phrase, passphrase: '', ...given };
  await expect(wallet.restore(restore)).rejects.toThrow(message);
  expect(engine.valuesOf('openDatabase')).toEqual([]);
});

test('only a database that is beyond use is scanned anew', async () => {
  const { engine, files, newWallet } = await zcashTestWallet();
  await files.writeText(database, 'hours of scanning');
  engine.failNext('openDatabase', new Error('disk is full'));
  await expect(newWallet().open()).rejects.toThrow('Zcash database could not be opened: disk is full');
  expect(await files.exists(database)).toBe(true);

  let openings = 0;
  engine.does.openDatabase = () => (openings++ === 0 ? 'damaged' : 'opened');
  const rebuilt = newWallet();
  await rebuilt.open();
  await rebuilt.close();
  expect([openings, await files.exists(database)]).toEqual([2, false]);

  await files.writeText(database, "another account's");
  engine.answers.viewingKey = 'uview1other';
  await expect(newWallet().open()).rejects.toThrow('does not match the wallet keystore');
  expect(await files.exists(database)).toBe(false);
});

test('opening frees what a killed app had locked', async () => {
  const { engine } = await openWallet();
  expect(engine.valuesOf('unlockNotes')).toHaveLength(1);
});

test('a scan is shown from its start, once the wallet is synced only a long one is', async () => {
  const { engine, shown, wallet } = await openWallet();
  engine.answers.scannedHeight = null;
  engine.does.scan = () => {
    for (const height of [0, 3_560_000, tip]) {
      engine.tell('progress', height);
    }
    engine.answers.scannedHeight = tip;
  };
  await wallet.startSync();
  await pass();
  expect(shown).toEqual([
    `3550000…3550000/${tip}`,
    `3550000…3560000/${tip}`,
    `3550000…${tip}/${tip}`,
    'Synced',
  ]);
  engine.answers.chainHeight = tip + 24;
  engine.does.scan = () => {
    engine.answers.scannedHeight = engine.answers.chainHeight;
  };
  await pass(20_000);
  expect(shown.slice(4)).toEqual(['Synced']);
  engine.answers.chainHeight = tip + 49;
  await pass(20_000);
  expect(shown.slice(5)).toEqual([`${tip + 24}…${tip + 24}/${tip + 49}`, 'Synced']);
});

test('a server that ends below the last upgrade is left at once', async () => {
  const nodeFailover = vi.fn(async () => second);
  const { engine, shown, wallet } = await openWallet({ nodeFailover });
  engine.answers.chainHeight = 3_543_404;
  engine.does.setServer = () => {
    engine.answers.chainHeight = tip;
  };
  await wallet.startSync();
  await pass();
  expect(shown).toEqual(['Connecting', 'Synced']);
  expect(engine.valuesOf('setServer').at(-1)).toEqual([second]);
});

test.each([
  [119, 'Synced'],
  [120, undefined],
])('a server %i blocks behind the wallet', async (blocks, status) => {
  const { engine, shown, wallet } = await openWallet();
  engine.answers.chainHeight = tip - blocks;
  await wallet.startSync();
  await pass();
  expect(shown[0]).toBe(status);
});

test('three failures in a row are told, one that saved blocks is none', async () => {
  const { engine, shown, wallet } = await openWallet();
  engine.answers.scannedHeight = tip - 1_000;
  let saves = true;
  engine.does.scan = async () => {
    if (saves) {
      engine.tell('progress', tip - 500);
    }
    throw new Error('connection reset');
  };
  await wallet.startSync();
  await pass(60_000);
  expect(shown).not.toContain('Failed');
  saves = false;
  await pass(60_000);
  expect(shown.at(-1)).toBe('Failed');
  expect(wallet.currentSyncStatus).toMatchObject({
    lastError: expect.stringMatching(/^\S+ doesn't answer\.$/),
  });
  expect(wallet.currentSyncStatus).toBeInstanceOf(FailedSyncStatus);
});

test('a scan that stands still goes on at another server, where it was', async () => {
  const nodeFailover = vi.fn(async () => second);
  const { engine, shown, wallet } = await openWallet({ nodeFailover });
  engine.answers.scannedHeight = tip - 1_000;
  let end = Promise.withResolvers<void>();
  engine.does.scan = () => {
    end = Promise.withResolvers<void>();
    return end.promise;
  };
  engine.does.cancelScan = () => end.resolve();
  await wallet.startSync();
  await pass(110_000);
  engine.tell('progress', 0); // Slow, but alive.
  await pass(110_000);
  expect(nodeFailover).not.toHaveBeenCalled();
  await pass(20_000);
  expect(nodeFailover).toHaveBeenCalledTimes(1);
  expect([engine.valuesOf('setServer').at(-1), engine.valuesOf('scan').length]).toEqual([[second], 2]);
  await pass(160_000); // Too early for yet another one.
  expect(nodeFailover).toHaveBeenCalledTimes(1);
  await pass(40_000);
  expect(nodeFailover).toHaveBeenCalledTimes(2);
  expect(shown).not.toContain('Failed');
});

test('a scan that does not even end when it is told to is left behind', async () => {
  const { engine, wallet } = await openWallet({ nodeFailover: async () => second });
  engine.answers.scannedHeight = tip - 1_000;
  engine.does.scan = () => new Promise(() => {});
  await wallet.startSync();
  await pass(120_000);
  engine.does.scan = () => {
    engine.answers.scannedHeight = tip;
  };
  await pass(40_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
});

test('a server that ends below the birthday of a new wallet says nothing about it, but five in a row do', async () => {
  const { engine, shown, wallet } = await openWallet();
  engine.answers.scannedHeight = null;
  engine.answers.chainHeight = 3_549_000;
  await wallet.startSync();
  await pass(40_000);
  expect(shown).toEqual(['Failed']);
  engine.does.closeDatabase = () => {
    engine.answers.accounts = [];
  };
  await pass(40_000);
  await vi.waitFor(() =>
    expect(engine.valuesOf('createAccount')).toMatchObject([[{ birthHeight: 3_381_165 }]]),
  );
});

test('blocks of a pass that failed later are news of the next one', async () => {
  const { engine, wallet } = await openWallet();
  await wallet.startSync();
  await pass();
  engine.answers.chainHeight = tip + 1;
  engine.does.scan = () => {
    engine.answers.scannedHeight = tip + 1;
  };
  engine.failNext('fetchTransactionDetails', new Error('connection reset'));
  await pass(40_000);
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.withNews);
  await pass(20_000);
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
});

test('a wallet whose payments no server can tell of in detail syncs all the same', async () => {
  const { engine, wallet } = await openWallet();
  engine.does.fetchTransactionDetails = () => Promise.reject(new Error('no such transaction'));
  await wallet.startSync();
  await pass(60_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
  const asked = () => engine.valuesOf('fetchTransactionDetails').length;
  const before = asked();
  await pass(20_000);
  expect(asked()).toBe(before + 1);
});

test('in the background no scan counts as standing still', async () => {
  const { engine, wallet } = await openWallet();
  engine.answers.scannedHeight = tip - 1_000;
  engine.does.scan = () => {
    engine.answers.scannedHeight = tip;
  };
  const details = engine.holdNext('fetchTransactionDetails');
  await wallet.startSync();
  await pass();
  await wallet.pauseSync();
  details.resolve();
  await pass(600_000);
  expect(warnings).toEqual([]);
});

test('opening waits for no server', async () => {
  const { engine } = await openWallet();
  const asked = new Set(engine.calls.map(([name]) => name));
  expect(
    ['isIronwoodActive', 'chainHeight', 'serverInfo'].filter((name) => asked.has(name as never)),
  ).toEqual([]);
});

test('a wallet whose file could not be renewed can be opened once more', async () => {
  const { engine, files, newWallet } = await zcashTestWallet();
  engine.answers.accounts = [];
  const location = { path, password: btoa('p'.repeat(32)).replace('=', '') };
  const keyFile = new KeyFile(files, zcashKeyFile);
  await keyFile.write(location, zcashPayloadOf({ ...(await keyFile.read(location)), address: '' }));
  files.fail = (operation) => (operation.startsWith('write') ? new Error('disk is full') : null);
  await expect(newWallet().open()).rejects.toThrow('disk is full');
  files.fail = () => null;
  await newWallet().open();
});

test('balance and history answer during a scan', async () => {
  const { engine, wallet } = await openWallet();
  engine.answers.scannedHeight = tip - 1_000;
  engine.holdNext('scan');
  await wallet.startSync();
  await pass();
  const asked = engine.calls.length;
  await Promise.all([wallet.getBalances(), wallet.poolBalances(), wallet.migrationStatus()]);
  await wallet.getTransfersPage({ limit: 10, offset: 0 });
  expect(engine.calls).toHaveLength(asked);
});

test.each([
  { case: 'a rescan begins with the first shielded block', birthHeight: 3_550_000, expected: 419_200 },
  {
    case: 'a wallet that was made under a clock that is ahead begins anew at the first tip',
    birthHeight: 3_650_000,
    expected: 3_381_165,
  },
])('$case, in a database of its own', async ({ birthHeight, expected }) => {
  const { engine, files, wallet } = await openWallet({ birthHeight });
  engine.answers.balance = [0n, 0n, 0n, 7n];
  await files.writeText(database, 'of the account that began too late');
  engine.does.closeDatabase = () => {
    Object.assign(engine.answers, { accounts: [], scannedHeight: null });
  };
  engine.does.scan = async () => {
    expect(await files.exists(database)).toBe(false);
    engine.answers.scannedHeight = tip;
  };
  engine.answers.scannedHeight = null;
  await wallet.startSync();
  if (birthHeight < tip) {
    await wallet.rescan();
    expect(wallet.hasSyncedThisSession).toBe(false);
  }
  await vi.waitFor(() => expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus));
  expect(engine.valuesOf('createAccount')).toMatchObject([[{ birthHeight: expected }]]);
  expect((await wallet.getKeyMaterial()).restoreHeight).toBe(expected);
});

test('in the background nothing runs, and back again the scan goes on', async () => {
  const { engine, shown, wallet } = await openWallet();
  engine.answers.scannedHeight = tip - 1_000;
  const scan = engine.holdNext('scan');
  engine.does.cancelScan = () => scan.resolve();
  await wallet.startSync();
  await pass();
  await wallet.pauseSync();
  await pass();
  const calls = engine.calls.length;
  await pass(300_000);
  expect(engine.calls).toHaveLength(calls);
  engine.answers.scannedHeight = tip;
  await wallet.resumeSync();
  await pass();
  expect(shown.at(-1)).toBe('Synced');
});

test('closing ends the scan and the engine', async () => {
  const { engine, wallet } = await openWallet();
  engine.answers.scannedHeight = tip - 1_000;
  const scan = engine.holdNext('scan');
  engine.does.cancelScan = () => scan.resolve();
  await wallet.startSync();
  await pass();
  await wallet.close();
  expect(engine.valuesOf('closeDatabase')).toHaveLength(1);
  await engine.engines.processes[0]?.ended;
  await expect(wallet.getAddress()).rejects.toThrow(WalletClosedException);
  await expect(wallet.rescan()).rejects.toThrow(WalletException);
});

test('a lost engine is told, and only opening the wallet anew helps', async () => {
  const { engine, shown, wallet } = await openWallet();
  await wallet.startSync();
  await pass();
  engine.engines.processes[0]?.crash();
  await pass();
  await wallet.connectToNode(new Node({ address: second, state: 'connecting' }));
  expect(wallet.currentSyncStatus).toBeInstanceOf(EngineStoppedSyncStatus);
  expect(shown.at(-1)).toBe('EngineStopped');
});

test.each(['balance', 'transactions', 'transactionDetails', 'scannedHeight'] as const)(
  'an engine that never answers "%s" is ended, so that the wallet is opened anew',
  async (name) => {
    const nodeFailover = vi.fn(async () => second);
    const { engine, shown, wallet } = await openWallet({ nodeFailover });
    const record = { row: 1, txid: 'ab'.repeat(32), height: tip, time: 1, value: 5n, memo: '' };
    engine.answers.transactions = [{ ...record, isPoolMigration: false }];
    engine.does[name] = () => new Promise(() => {});
    await wallet.startSync();
    await pass(80_000);
    expect(shown).toEqual([]);
    await pass(40_000);
    expect(shown).toEqual(['EngineStopped']);
    expect(nodeFailover).not.toHaveBeenCalled(); // Its node is well.
  },
);

test('an opening that gets no answer ends', async () => {
  const { engine, newWallet } = await zcashTestWallet();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  engine.does.accounts = () => new Promise(() => {});
  const opening = expect(newWallet().open()).rejects.toThrow('Zcash account could not be opened: no answer');
  await vi.waitFor(() => expect(engine.valuesOf('accounts')).toHaveLength(1), { timeout: 5_000 });
  await pass(120_000);
  await opening;
  await engine.engines.processes[0]?.ended;
});

test('a new block starts a pass, and the mempool is watched anew when that breaks off', async () => {
  const { engine, wallet } = await openWallet();
  await wallet.startSync();
  await pass();
  engine.answers.chainHeight = tip + 1;
  engine.does.scan = () => {
    engine.answers.scannedHeight = tip + 1;
  };
  engine.tell('mempool', { kind: 'height', height: tip + 1 });
  await pass();
  expect(engine.valuesOf('scan')).toEqual([[tip + 1]]);
  engine.does.watchMempool = () => Promise.reject(new Error('gone'));
  await engine.does.cancelMempool?.();
  await pass(225_000 + 120_000);
  // After 15, 30, 60 and 120 seconds, and then at every second minute.
  expect(engine.valuesOf('watchMempool')).toHaveLength(1 + 5);
});
