import { afterEach, expect, test, vi } from 'vitest';
import type { ZcashPayment, ZcashPlan, ZcashPool } from '#/platform/engines/zcash_calls';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { NetworkException } from '../../error/exceptions';
import { SendBlockedException } from '../../error/send_blocked';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  PendingTransactionException,
  RepeatedPaymentException,
  TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import { sendFailureOf, sendSteps } from '../../payments/send_failure_of';
import { ZcashSendOptions } from '../chain_send_options';
import { SaplingParamsPrerequisite } from '../send_prerequisite';
import { zcashTestTip as tip, zcashTestAccount } from './testing/fake_zcash_engine';
import addresses from './testing/zcash_addresses.json';
import { zcashTestPath, zcashTestWallet } from './testing/zcash_test_wallet';

afterEach(() => void vi.useRealTimers());

const asset = nativeAsset(CoinType.zcash);
const unified = addresses.unifiedAddresses[2]?.address ?? '';
const { tex = '', transparent = '' } = addresses.texAddresses[0] ?? {};
const txid = 'ab'.repeat(32);

/** With 40,000 zatoshi in each pool. `isPaidFrom` decides which pools the engine finds enough. */
async function openWallet(isPaidFrom: (pools: number) => boolean = () => true) {
  const parts = await zcashTestWallet();
  const { engine, wallet } = parts;
  engine.answers.balance = [40_000n, 40_000n, 40_000n, 40_000n];
  engine.answers.notes = ([0, 1, 2, 3] as const).map((pool) => ({
    pool,
    height: tip - 10,
    value: 40_000n,
    isLocked: false,
  }));
  let plans = 0;
  engine.does.prepare = (payment: ZcashPayment): ZcashPlan => {
    const { address, amount, isFeeFromAmount, sourcePools } = payment;
    if (!isPaidFrom(sourcePools)) {
      throw new Error('Insufficient balance');
    }
    const fee = 10_000n;
    const inputs = ([0, 1, 2, 3] as ZcashPool[]).filter((pool) => (sourcePools & (1 << pool)) !== 0);
    return {
      id: ++plans,
      expiryHeight: tip + 120,
      fee,
      inputs: inputs.map((pool) => ({ pool, value: 40_000n })),
      outputs: [
        { pool: 3, value: isFeeFromAmount ? amount - fee : amount, address },
        { pool: 3, value: 500n, address: zcashTestAccount.unifiedAddress },
      ],
    };
  };
  await wallet.open();
  const stage = (order: object = {}) =>
    wallet.buildRatePricedTransfer({ amount: 1_000n, asset, destination: unified, feeRate: 0, ...order });
  const triedPools = () =>
    engine.valuesOf('prepare').map(([payment]) => (payment as ZcashPayment).sourcePools);
  return { ...parts, stage, triedPools };
}

test.each([
  ['shielded funds first', {}, 14, [14]],
  ['then the transparent ones too', {}, 15, [14, 15]],
  [
    'all of them when that is wished',
    { options: new ZcashSendOptions({ includeTransparentFunds: true }) },
    15,
    [15],
  ],
  ['and for a sweep', { sweep: true }, 15, [15]],
  ['but not for one that is to stay private', { sweep: true, options: new ZcashSendOptions() }, 14, [14]],
  ['only transparent ones for TEX', { destination: tex }, 1, [1]],
])('pays from %s', async (_case, order, needed, tried) => {
  const { engine, stage, triedPools } = await openWallet((pools) => (pools & needed) === needed);
  engine.answers.hasSaplingParams = true;
  await stage(order);
  expect(triedPools()).toEqual(tried);
});

test('pools without money are not tried, and Sapling waits while its files are missing', async () => {
  const { engine, stage, triedPools } = await openWallet((pools) => pools === 14);
  const payment = await stage();
  expect(triedPools()).toEqual([12, 14]);
  expect(payment.sourcePools).toEqual(['sapling', 'orchard', 'ironwood']);
  expect(payment.prerequisite).toEqual(new SaplingParamsPrerequisite({ reason: 'spendsSaplingNotes' }));
  await payment.fulfilPrerequisite();
  expect([engine.valuesOf('downloadSaplingParams').length, payment.prerequisite]).toEqual([1, null]);

  engine.answers.hasSaplingParams = true;
  engine.answers.balance = [0n, 0n, 40_000n, 0n];
  engine.does.prepare = () => Promise.reject(new Error('the amount exceeds the balance'));
  await expect(stage()).rejects.toThrow(InsufficientFundsException);
  expect(triedPools().slice(2)).toEqual([14]);
});

test('a sweep takes what can be spent and is worth it', async () => {
  const { engine, stage } = await openWallet();
  const note = { pool: 2, height: tip, value: 70_000n, isLocked: false } as const;
  engine.answers.notes = [
    note,
    { ...note, height: 0 },
    { ...note, isLocked: true },
    { ...note, value: 4_999n },
  ];
  expect(await stage({ sweep: true, amount: 1n })).toMatchObject({ amount: 60_000n, fee: 10_000n });
  engine.answers.notes = engine.answers.notes.slice(1);
  await expect(stage({ sweep: true })).rejects.toThrow('Nothing spendable to send');
});

test.each([
  [{ destination: `${unified.slice(0, -1)}q` }, 'Not a valid Zcash address for this network'],
  [{ destination: tex, comment: 'hi' }, 'A memo can only be sent to a shielded (unified or Sapling) address'],
  [{ destination: transparent, comment: 'hi' }, 'A memo can only be sent to a shielded'],
  [{ comment: 'é'.repeat(257) }, 'A memo holds at most 512 bytes'],
])('refuses %o before it plans', async (order, message) => {
  const { engine, stage } = await openWallet();
  await expect(stage(order)).rejects.toThrow(new RegExp(message.replace(/[()]/g, '\\$&')));
  expect(engine.valuesOf('prepare')).toEqual([]);
});

test('whoever leaves a review has all notes again, as after a plan that has expired', async () => {
  const { engine, stage } = await openWallet();
  await (await stage()).discard();
  engine.answers.scannedHeight = tip + 120;
  await expect(stage()).rejects.toThrow('planned this transaction at a stale chain tip');
  expect(engine.valuesOf('freePlan')).toEqual([[1], [2]]);
  engine.answers.scannedHeight = tip + 119;
  await stage();
});

test('notes that a full disk keeps locked are free as soon as it has room', async () => {
  const { engine, stage, wallet } = await openWallet();
  const payment = await stage();
  const fillDisk = () => engine.failNext('freePlan', new Error('The engine failed (ENOSPC).'));
  fillDisk();
  await payment.discard();
  fillDisk();
  await wallet.syncNow();
  await wallet.syncNow();
  await wallet.syncNow();
  expect(engine.valuesOf('freePlan')).toEqual([[1], [1], [1]]);
});

test('a sent payment shows at once, and counts once when the history has it', async () => {
  const { engine, stage, wallet } = await openWallet();
  const payment = await stage({ comment: 'rent' });
  expect(await payment.commit()).toBe(txid);
  expect(engine.valuesOf('storePending')).toEqual([[tip, txid]]);
  const totalOf = async () => (await wallet.getBalances()).get(asset.id)?.total;
  expect(await totalOf()).toBe(160_000n - 11_000n);
  const page = () => wallet.getTransfersPage({ limit: 10, offset: 0 });
  const row = { txId: txid, amount: 1_000n, feeAtomic: 10_000n, comment: 'rent', confirmations: 0 };
  expect((await page()).transfers).toMatchObject([row]);

  engine.answers.balance = [40_000n, 40_000n, 40_000n, 29_000n];
  const record = { row: 1, txid, height: tip, time: 1_800_000_000, value: -11_000n };
  engine.answers.transactions = [{ ...record, memo: 'rent', isPoolMigration: false }];
  await wallet.syncNow();
  expect(await totalOf()).toBe(149_000n);
  expect((await page()).transfers).toMatchObject([{ txId: txid, confirmations: 1 }]);
});

test.each([
  ['refused', { outcome: 'refused', reason: 'bad-txns' }, TransferRejectedException, /bad-txns/],
  ['unsent', { outcome: 'unsent', reason: 'no route' }, NetworkException, 'Broadcast failed: no route'],
  ['unsaved', { outcome: 'unsent', reason: "can't be saved (ENOSPC)" }, SendBlockedException, 'ENOSPC'],
] as const)('what was %s can be sent again, as the same bytes', async (_case, answer, type, message) => {
  const { engine, stage } = await openWallet();
  const payment = await stage();
  engine.answers.broadcast = answer;
  await expect(payment.commit()).rejects.toThrow(type);
  await expect(payment.commit()).rejects.toThrow(message);
  engine.answers.broadcast = { outcome: 'accepted' };
  expect(await payment.commit()).toBe(txid);
  expect(engine.valuesOf('sign')).toHaveLength(1);
  expect(new Set(engine.valuesOf('broadcast').map(String)).size).toBe(1);
});

test.each([
  ['tx-expiring-soon', OutdatedTransactionException],
  ['a note of it is spent already', PendingTransactionException],
  ['txn-mempool-conflict', PendingTransactionException],
])('what is refused with "%s" is not offered for another tap', async (reason, type) => {
  const { engine, stage } = await openWallet();
  const payment = await stage();
  engine.answers.broadcast = { outcome: 'refused', reason };
  await expect(payment.commit()).rejects.toThrow(type);
});

test('what was refused and passed on all the same is not paid again, and takes its coins once', async () => {
  const { engine, stage, wallet } = await openWallet();
  const payment = await stage();
  engine.answers.broadcast = { outcome: 'refused', reason: 'bad-txns' };
  await expect(payment.commit()).rejects.toThrow(TransferRejectedException);
  await stage(); // Nobody has it.
  const synced = new Promise<void>((resolve) => void wallet.syncStatus.listen(() => resolve()));
  await wallet.startSync();
  await synced;
  await wallet.syncNow();
  const notes = [-40_000n, 29_000n].map((value) => ({ account: 1, value, memo: '' }));
  engine.tell('mempool', { kind: 'transaction', txid, amounts: [{ account: 1, amount: -11_000n }], notes });
  await stage({ amount: 2_000n });
  expect(engine.valuesOf('storePending')).toEqual([[tip, txid]]); // Else the engine spends its notes again.
  const record = { row: 1, txid, height: 0, time: 0, value: -11_000n, memo: '', isPoolMigration: false };
  engine.answers.transactions = [record]; // From then on it lists it.
  engine.answers.balance = [40_000n, 40_000n, 40_000n, 29_000n];
  await wallet.getBalances();
  await expect(stage()).rejects.toThrow(RepeatedPaymentException);
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  expect(transfers.map(({ txId }) => txId)).toEqual([txid]);
  expect((await wallet.getBalances()).get(asset.id)?.total).toBe(160_000n - 11_000n);
  await wallet.close();
});

test('what was refused and passed on is not paid again, also by whoever orders it before the mempool has told', async () => {
  const { engine, newWallet, stage, wallet } = await openWallet();
  const payment = await stage();
  engine.answers.broadcast = { outcome: 'refused', reason: 'bad-txns' };
  await expect(payment.commit()).rejects.toThrow(TransferRejectedException);
  await wallet.close();

  const again = newWallet();
  await again.open();
  await again.startSync();
  engine.answers.sign = { txid: 'cd'.repeat(32), raw: new Uint8Array([4]) };
  engine.answers.broadcast = { outcome: 'accepted' };
  const order = { amount: 1_000n, asset, destination: unified, feeRate: 0 };
  const second = await again.buildRatePricedTransfer(order);
  await vi.waitFor(() => expect(engine.valuesOf('watchMempool')).not.toEqual([]));
  const notes = [{ account: 1, value: -40_000n, memo: '' }];
  engine.tell('mempool', { kind: 'transaction', txid, amounts: [{ account: 1, amount: -11_000n }], notes });
  await expect(second.commit()).rejects.toThrow(RepeatedPaymentException);
  expect(engine.valuesOf('broadcast').flat()).not.toContainEqual(new Uint8Array([4]));
  await again.close();
});

test('what was refused and passed on is not said to be refused again', async () => {
  const { engine, stage, wallet } = await openWallet();
  await wallet.startSync();
  const payment = await stage();
  engine.answers.broadcast = { outcome: 'refused', reason: 'bad-txns' };
  await expect(payment.commit()).rejects.toThrow(TransferRejectedException);
  await vi.waitFor(() => expect(engine.valuesOf('watchMempool')).not.toEqual([]));
  const notes = [{ account: 1, value: -40_000n, memo: '' }];
  engine.tell('mempool', { kind: 'transaction', txid, amounts: [{ account: 1, amount: -11_000n }], notes });
  engine.answers.broadcast = { outcome: 'refused', reason: 'txn-already-in-mempool' };
  expect(await payment.commit()).toBe(txid);
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  expect(transfers.map(({ txId }) => txId)).toEqual([txid]);
  await wallet.close();
});

test('a plan that fails keeps no notes, and tells why', async () => {
  const { engine, stage } = await openWallet();
  const unlocked = () => engine.valuesOf('unlockNotes').length;
  const before = unlocked();
  const failWith = (complaint: string) => {
    engine.failNext('prepare', new Error(complaint));
    return expect(stage()).rejects;
  };
  await failWith('no answer').toThrow('Could not build the transaction: no answer');
  await failWith('The engine failed (ENOSPC).').toMatchObject({ reason: 'unrecorded' });
  expect(unlocked() - before).toBe(2);
  await stage();
});

test('without a server nobody is told to try a payment again', async () => {
  const { engine, stage, wallet } = await openWallet();
  const noServer = { kind: 'noServer', reason: 'dns error' } as const;
  engine.does.prepare = () => noServer;
  await expect(stage()).rejects.toThrow(NetworkException);
  await expect(wallet.stageShield()).rejects.toThrow(NetworkException);
  engine.answers.stepMigration = noServer;
  await expect(wallet.runMigrationStep()).rejects.toThrow(NetworkException);
});

test.each([
  ['a payment', {}],
  ['all there is', { sweep: true }],
])('TEX takes no shielded funds, so a smaller amount than %s is no advice', async (_case, order) => {
  const { engine, stage } = await openWallet(() => false);
  engine.answers.notes = engine.answers.notes.slice(1);
  const refusal = () => stage({ destination: tex, ...order }).catch((error) => error);
  expect(await refusal()).toMatchObject({ reason: 'transparentOnly' });
  engine.answers.balance = [40_000n, 0n, 0n, 0n];
  expect(await refusal()).toBeInstanceOf(InsufficientFundsException);
});

test("yesterday's doubt is no order for today while the wallet is behind", async () => {
  const { engine, newWallet, stage, wallet } = await openWallet();
  engine.failNext('broadcast', new Error('connection reset'));
  await expect((await stage()).commit()).rejects.toThrow(BroadcastUncertainException);
  await wallet.close();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2 * 86_400_000 });
  const again = newWallet();
  await again.open();
  const plans = engine.valuesOf('prepare').length;
  const order = { amount: 1_000n, asset, destination: unified, feeRate: 0 };
  // It was mined long ago: the network doesn't take it twice.
  engine.answers.broadcast = { outcome: 'refused', reason: 'expired' };
  await expect(again.buildRatePricedTransfer(order)).rejects.toThrow(RepeatedPaymentException);

  engine.answers.scannedHeight = tip + 2_000;
  const record = { row: 1, txid, height: tip + 1, time: 1_800_000_000, value: -11_000n };
  engine.answers.transactions = [{ ...record, memo: '', isPoolMigration: false }];
  await again.getTransfersPage({ limit: 10, offset: 0 });
  await expect(again.buildRatePricedTransfer(order)).rejects.toEqual(new ArrivedPaymentException(txid));
  expect(engine.valuesOf('prepare')).toHaveLength(plans);
});

test.each(['deadline exceeded', 'socket closed'])(
  'after "%s" nobody is told that it failed',
  async (complaint) => {
    const { engine, stage } = await openWallet();
    const payment = await stage();
    engine.failNext('broadcast', new Error(complaint));
    await expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);
    // The network refuses the same notes a second time: the first payment may be why.
    engine.answers.broadcast = { outcome: 'refused', reason: 'double spend' };
    await expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);
    await payment.discard();
    expect(engine.valuesOf('freePlan')).toEqual([]);
  },
);

test('a payment whose answer is lost shows at once and after a kill, and leaves again as the same bytes', async () => {
  const { engine, files, newWallet, stage, wallet } = await openWallet();
  const payment = await stage();
  engine.failNext('broadcast', new Error('connection reset'));
  await expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);
  expect(engine.valuesOf('storePending')).toEqual([[tip, txid]]);
  const row = { txId: txid, amount: 1_000n, feeAtomic: 10_000n, confirmations: 0 };
  const expectToShow = async (one: typeof wallet) => {
    expect(await one.getTransfersPage({ limit: 10, offset: 0 })).toMatchObject({ transfers: [row] });
    expect((await one.getBalances()).get(asset.id)?.total).toBe(160_000n - 11_000n);
  };
  await expectToShow(wallet);
  expect(await files.readText(`${zcashTestPath}.payments.json`)).not.toContain(unified);
  await wallet.close();

  const again = newWallet();
  await again.open();
  await expectToShow(again);
  const order = { amount: 1_000n, asset, destination: unified, feeRate: 0 };
  await expect(again.buildRatePricedTransfer(order)).rejects.toEqual(new ArrivedPaymentException(txid));
  expect(engine.valuesOf('broadcast')).toHaveLength(2);
  expect(new Set(engine.valuesOf('broadcast').map(String)).size).toBe(1);
  await expect(again.buildRatePricedTransfer(order)).resolves.toBeDefined();
});

test('an unclear payment fails once nobody can undo the last block that might have had it', async () => {
  const { engine, stage, wallet } = await openWallet();
  const payment = await stage();
  engine.does.broadcast = () => Promise.reject(new Error('connection reset'));
  await expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);
  const scanTo = (height: number) => {
    engine.answers.scannedHeight = engine.answers.chainHeight = height;
    return wallet.syncNow();
  };
  await scanTo(tip + 129);
  await expect(stage()).rejects.toThrow(RepeatedPaymentException);
  engine.answers.balance = [0n, 0n, 0n, 50_000n];
  await scanTo(tip + 130);
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  expect(transfers).toMatchObject([{ txId: txid, amount: 1_000n, purpose: 'failed' }]);
  expect((await wallet.getBalances()).get(asset.id)?.total).toBe(50_000n);
});

test('an answer that never comes, and an engine that ends on the way', async () => {
  const { engine, stage } = await openWallet();
  const [late, lost] = [await stage(), await stage()];
  vi.useFakeTimers();
  const hasLeft = (count: number) =>
    vi.waitFor(() => expect(engine.valuesOf('broadcast')).toHaveLength(count));
  engine.holdNext('broadcast');
  const first = expect(late.commit()).rejects.toThrow(/Broadcast timed out/);
  await hasLeft(1);
  await vi.advanceTimersByTimeAsync(60_000);
  await first;
  engine.holdNext('broadcast');
  const second = expect(lost.commit()).rejects.toThrow(BroadcastUncertainException);
  await hasLeft(2);
  engine.engines.processes[0]?.crash();
  await second;
});

test('a refusal frees all notes, unless another payment is on its way', async () => {
  const { engine, stage } = await openWallet();
  const unlocked = () => engine.valuesOf('unlockNotes').length - 1; // Opening does it too.
  engine.answers.broadcast = { outcome: 'refused', reason: 'no' };
  const record = { row: 1, txid: 'cd'.repeat(32), height: 0, time: 0, memo: '', isPoolMigration: false };
  engine.answers.transactions = [{ ...record, value: -5n }];
  await expect((await stage()).commit()).rejects.toThrow('The network rejected the transaction: no');
  expect(unlocked()).toBe(0);
  engine.answers.transactions = [{ ...record, value: 5n }];
  await expect((await stage()).commit()).rejects.toThrow(TransferRejectedException);
  expect(unlocked()).toBe(1);
  engine.answers.broadcast = { outcome: 'refused', reason: 'the transaction expired' };
  await expect((await stage()).commit()).rejects.toThrow(OutdatedTransactionException);
});

test('shields all transparent funds', async () => {
  const { engine, triedPools, wallet } = await openWallet();
  const shield = await wallet.stageShield();
  expect(shield).toMatchObject({ fee: 10_000n, sourcePools: ['transparent'] });
  expect(triedPools()).toEqual([1]);
  await shield.commit();
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  expect(transfers).toMatchObject([{ amount: 0n, purpose: 'shield', privacy: 'mixed' }]);
  engine.answers.notes = [];
  await expect(wallet.stageShield()).rejects.toThrow('Nothing to shield');
});

test('one step sends only what needs no download', async () => {
  const { engine, wallet } = await openWallet((pools) => pools === 14);
  const order = { amount: 1n, destination: unified, comment: '', fee: 0n, options: new ZcashSendOptions() };
  await expect(wallet.submitTransfer({ ...order, assetId: 'ethereum:native' })).rejects.toThrow(RangeError);
  await expect(wallet.submitTransfer({ ...order, assetId: '' })).rejects.toThrow(
    'needs the Sapling parameters',
  );
  expect(engine.valuesOf('freePlan')).toEqual([[1]]);
  engine.answers.hasSaplingParams = true;
  expect(await wallet.submitTransfer({ ...order, assetId: asset.id })).toBe(txid);
});

test('who pays in one step right after the opening does not wait for a long scan, and reads why', async () => {
  const { engine, wallet } = await openWallet();
  engine.answers.scannedHeight = tip - 5_000;
  const scan = engine.holdNext('scan');
  engine.does.cancelScan = () => scan.resolve();
  vi.useFakeTimers();
  void wallet.startSync();
  const order = { amount: 1n, destination: unified, comment: '', fee: 0n, options: new ZcashSendOptions() };
  const refusal = wallet.submitTransfer({ ...order, assetId: asset.id }).catch((error) => error);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(sendFailureOf(await refusal, sendSteps.submit).localizedMessage()).toContain('catching up');
  await wallet.close();
  expect(engine.valuesOf('prepare')).toEqual([]);
});

test('old notes move step by step', async () => {
  const { engine, wallet } = await openWallet();
  const left = {
    phase: 'moving',
    notesToSplit: 1,
    notesToMove: 2,
    amountLeft: 9n,
    progress: 1.3,
    detail: '',
  };
  engine.answers.migration = left;
  await wallet.syncNow(); // Only the server knows whether there is a newer pool.
  engine.answers.stepMigration = { kind: 'split', fee: 10_000n };
  expect(await wallet.runMigrationStep()).toEqual({ kind: 'split', amount: 10_000n });
  expect(await wallet.migrationStatus()).toMatchObject({ notesLeft: 3, progress: 1, amountLeft: 9n });
  engine.answers.stepMigration = { kind: 'error', message: '' };
  await expect(wallet.runMigrationStep()).rejects.toThrow(
    new TransactionException('The migration step failed'),
  );
});
