/*
 * Runs the real wallet over a fake engine and fake files, to check what becomes of payments whose
 * answer is lost, refused or overtaken by others. A test sets the engine's answers, lets fake time
 * pass so that the polls come round, and then reads the activity, the recorded calls or the saved
 * file. Reopening makes a new wallet over the same engine and files, so what it still knows of a
 * payment comes from the payment file.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FileSystemError } from '#/platform/files/file_system';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { WalletClosedException } from '../../error/exceptions';
import { SendBlockedException } from '../../error/send_blocked';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  RepeatedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import { SecretGenerator } from '../../security/secret_generator';
import { SealedPaymentFiles } from '../payments/sealed_payment_files';
import { MoneroEngines } from './monero_engines';
import { MoneroFfiWallet } from './monero_ffi_wallet';
import { FakeMoneroEngine } from './testing/fake_monero_engine';

const path = '/support/wallet_monero_1';
const password = new SecretGenerator().walletPassword();
/**
 * An unknown outcome rejects with BroadcastUncertainException and leaves the payment under way; a
 * refusal at the first try leaves no row in the activity.
 */
const lost = { outcome: 'unknown', reason: 'the answer of the daemon timed out' } as const;
const accepted = { outcome: 'accepted', reason: '' } as const;
const refused = { outcome: 'refused', reason: 'fee too low' } as const;

let engine: FakeMoneroEngine;
let files: FakeFileSystem;
let wallet: MoneroFfiWallet;

beforeEach(async () => {
  // Has to come before the wallet is made, whose clock and polls run on these timers.
  vi.useFakeTimers();
  engine = new FakeMoneroEngine();
  files = new FakeFileSystem();
  await files.writeText(`${path}.keys`, 'keys');
  await reopen();
});
afterEach(async () => {
  // Real time is back before the wallet closes, so that a wait within closing can end by itself.
  vi.useRealTimers();
  await wallet.close();
});

/** Some time passes, while the wallet looks at its engine every 2 s. */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** As after the end of the app. */
async function reopen(): Promise<void> {
  wallet = new MoneroFfiWallet(
    { path, password },
    {
      engines: new MoneroEngines(engine.engines),
      files,
      clock: { now: () => Date.now(), elapsed: () => performance.now() },
      nodeUrl: 'https://node.test:443',
      // No other node is ever offered, so the tests stay with the one above.
      nodeFailover: async () => null,
      nodeHealthCheck: async () => true,
    },
  );
  await wallet.open();
  // Payments are followed from the polls of the sync loop; without it, passing time would change
  // nothing.
  await wallet.startSync();
}

/**
 * The same amount and destination each time, so a second call counts as the same order again.
 */
const build = (amount = 5n) =>
  wallet.buildRatePricedTransfer({
    amount,
    asset: nativeAsset(CoinType.monero),
    destination: '4…',
    feeRate: 0,
  });
const pay = async () => (await build()).commit();
/**
 * A call records the handle, then the bytes of open and landed payments, then those of failed
 * ones. This takes the middle list.
 */
const keptCoins = () => engine.valuesOf('keepCoins').at(-1)?.[1];
/**
 * The third value is the purpose, such as 'failed', or else the number of confirmations.
 */
const activity = async () =>
  (await wallet.getTransfersPage({ limit: 10, offset: 0 })).transfers.map(
    ({ amount, confirmations, purpose, txId }) => [txId, amount, purpose ?? confirmations],
  );

const saved = () => new SealedPaymentFiles(files, password).readText(`${path}.payments.json`);

/** The wallet has scanned up to this block, and found the parts of the payment there. */
function scan(height: number, ...parts: ReadonlyArray<number | 'waiting' | 'displaced' | null>): void {
  // A number is the block of a part, 'waiting' means seen but in no block, 'displaced' means that
  // others spent its coins, and null means that nobody has it.
  const states = parts.map((part) => ({
    height: typeof part === 'number' ? part : null,
    isThere: typeof part === 'number' || part === 'waiting',
    isDisplaced: part === 'displaced',
  }));
  // The engine's height is one above the last scanned block, and the sends take one off again:
  // scan(100) makes 101 here and a tip of 100.
  engine.answers.txStates = { ...engine.answers.txStates, height: height + 1, states };
}

test('a payment without an answer goes out again as it is, also after a restart, and is told to who orders it again', async () => {
  engine.answers.send = lost;
  await expect(pay()).rejects.toThrow(BroadcastUncertainException);
  expect(keptCoins()).toEqual(['signed']);
  await reopen();
  expect(keptCoins()).toEqual(['signed']);
  expect(await activity()).toEqual([['ab', 5n, 0]]);
  // The daemon still gives no clear answer, so the first payment may yet arrive and the order is
  // turned down.
  await expect(build()).rejects.toThrow(RepeatedPaymentException);
  engine.answers.send = accepted;
  // Ordering again first hands over the old bytes. They are accepted now, so the payer hears that
  // the payment arrived and nothing new is built.
  await expect(build()).rejects.toEqual(new ArrivedPaymentException('ab'));
  expect(new Set(engine.valuesOf('send').map(([, bytes]) => bytes))).toEqual(new Set(['signed']));
  expect(engine.valuesOf('createTransaction')).toHaveLength(1);
  // Whoever has been told may order the same once more.
  await build();
});

test('what nobody has a day later is given up, and the next payment takes one of its coins', async () => {
  engine.answers.send = lost;
  await expect(pay()).rejects.toThrow(BroadcastUncertainException);
  engine.answers.txStates = { ...engine.answers.txStates, isSynchronized: true };
  vi.setSystemTime(Date.now() + 86_400_000);
  await reopen();
  // Counted after the reopening, so that the minute of polls below has to add nothing.
  const sent = engine.valuesOf('send').length;
  await pass(62_000);
  expect(engine.valuesOf('send')).toHaveLength(sent);
  expect(await activity()).toEqual([['ab', 5n, 'failed']]);
  // The bytes have moved from the kept list to the failed one. A next payment that spends one of
  // the same coins rules out that both arrive.
  await vi.waitFor(() => expect(engine.valuesOf('keepCoins').at(-1)?.slice(1)).toEqual([[], ['signed']]));
  engine.answers.send = accepted;
  await pay();
});

test('what was sent is under way until nobody can undo its block, and nobody reads on the disk what it was', async () => {
  await pay();
  expect(await files.readText(`${path}.payments.json`)).not.toMatch(/signed|4…/);
  scan(100, 100);
  engine.answers.history = [
    { hash: 'ab', amount: 5n, fee: 1n, incoming: false, confirmations: 1, timestamp: 1 },
  ];
  await pass(2_000);
  expect(await activity()).toEqual([['ab', 5n, 1]]);
  expect(keptCoins()).toEqual(['signed']);
  // 110 - 100 reaches the final depth of 10, so the record ends and its coins are no longer kept.
  scan(110, 100);
  // Under fake timers waitFor moves the clock on by itself. Its default limit of one second would
  // end before the next poll, 2 s away.
  await vi.waitFor(() => expect(keptCoins()).toEqual([]), 10_000);
  engine.answers.history = [];
  expect(await activity()).toEqual([]);
});

test.each([accepted, lost])(
  'after the answer %j a payment whose coins others have spent ends with their tenth block',
  async (answer) => {
    engine.answers.send = answer;
    await pay().catch(() => {});
    engine.answers.send = refused;
    // The loss is noted at block 100 and counts from there: at 109 it is 9 deep and still open, at
    // 110 it is 10 deep and over.
    scan(100, 'displaced');
    await pass(2_000);
    scan(109, 'displaced');
    await pass(2_000);
    expect(await activity()).toEqual([['ab', 5n, 0]]);
    expect(keptCoins()).toEqual(['signed']);
    scan(110, 'displaced');
    await vi.waitFor(() => expect(keptCoins()).toEqual([]), 10_000);
    // The engine still waits for it.
    engine.answers.history = [
      { hash: 'ab', amount: 5n, fee: 1n, incoming: false, confirmations: 0, timestamp: 1 },
    ];
    // One row, not two: the engine's own row for this id gives way to the failed one.
    expect(await activity()).toEqual([['ab', 5n, 'failed']]);
    engine.answers.send = accepted;
    await pay();
  },
);

const hour = 3_600_000;

test('a payment that a daemon refuses does not end while other daemons can have it, nor before the wallet knows all blocks', async () => {
  await pay();
  engine.answers.send = refused;
  scan(100, null);
  await vi.waitFor(async () => expect(await saved()).toMatch(/"isUnclear": ?false/));
  await reopen();
  vi.setSystemTime(Date.now() + 30 * hour);
  const asked = engine.valuesOf('send').length;
  await pass(50_000);
  // Many polls fit into 50 s, yet the daemon is asked once only, because a refusal holds for a
  // minute.
  expect(engine.valuesOf('send')).toHaveLength(asked + 1);
  expect(await activity()).toEqual([['ab', 5n, 0]]);
  // Now 90 hours have passed, more than the 72 for which daemons keep a payment. It still stays
  // open, as the wallet isn't synchronized.
  vi.setSystemTime(Date.now() + 60 * hour);
  await pass(4_000);
  scan(200, null);
  await pass(4_000);
  expect(keptCoins()).toEqual(['signed']);

  // Now nobody has it.
  engine.answers.txStates = { ...engine.answers.txStates, isSynchronized: true };
  await pass(4_000);
  // Only now does it count as lost, from block 200 on, so it takes until block 210 to end.
  expect(keptCoins()).toEqual(['signed']);
  scan(210, null);
  await vi.waitFor(() => expect(keptCoins()).toEqual([]), 10_000);
  await pass(100);
  expect(await activity()).toEqual([['ab', 5n, 'failed']]);
});

test('who opens the wallet for moments only learns all the same that others have spent the coins', async () => {
  await pay();
  engine.answers.send = refused;
  scan(100, 'displaced');
  await pass(2_000);
  // The block of the loss must be on the disk, or a wallet opened anew would start counting again.
  await vi.waitFor(async () => expect(await saved()).toMatch(/"limit": ?100/));
  await wallet.close();
  // Set before the reopening, because opening already sends this call.
  const keeping = engine.holdNext('keepCoins');
  await reopen();
  const asked = engine.valuesOf('txStates').length;
  await pass(2_000);
  // While the engine hasn't heard which coins are bound, it can't tell whether others spent them,
  // so it isn't asked.
  expect(engine.valuesOf('txStates')).toHaveLength(asked);
  keeping.resolve();
  scan(110, 'displaced');
  await pass(2_000);
  expect(await activity()).toEqual([['ab', 5n, 'failed']]);
});

test('of a payment in parts each is followed, and who was in doubt hears of the one that arrived', async () => {
  engine.answers.pendingTxid = 'ab;cd';
  engine.answers.send = { outcome: 'unknown', reason: 'only a part was sent' };
  // Its row in the activity has this id, and so have notes on it.
  await expect(pay()).rejects.toMatchObject({ txId: 'ab' });
  expect(await activity()).toEqual([['ab', 5n, 0]]);
  // The first part is in a block and the second is nowhere, yet not lost, so the whole goes out
  // again.
  scan(100, 100, null);
  await pass(2_000);
  expect(engine.valuesOf('send').at(-1)).toEqual([1, 'signed', true]);
  await expect(build()).rejects.toThrow(RepeatedPaymentException);
  // With the second part displaced, the loss counts from block 101 and is settled at 111. One part
  // did arrive and the payer was in doubt, so the order is answered with that arrival instead of a
  // failure.
  scan(101, 100, 'displaced');
  await pass(2_000);
  scan(111, 100, 'displaced');
  await pass(2_000);
  await expect(build()).rejects.toEqual(new ArrivedPaymentException('ab;cd'));
});

test('with a full disk nothing leaves', async () => {
  const payment = await build();
  // The record has to be written before the bytes leave, so a failed write must stop the payment.
  vi.spyOn(files, 'writeText').mockRejectedValue(new FileSystemError('ENOSPC', path, 'the disk is full'));
  const refusal = await payment.commit().catch((error) => error);
  expect(refusal).toBeInstanceOf(SendBlockedException);
  expect(refusal.reason).toBe('unrecorded');
  expect(engine.valuesOf('send')).toEqual([]);
  vi.restoreAllMocks();
  // The same built payment can still go out once the disk takes the record.
  await payment.commit();
});

test.each([100, 'waiting'] as const)(
  'what one daemon refuses, and another one has all the same (%s), is not paid again',
  async (place) => {
    engine.answers.send = refused;
    await expect(pay()).rejects.toThrow('fee too low');
    expect(await activity()).toEqual([]);
    engine.answers.send = accepted;
    await reopen();
    scan(100, place);
    // The engine sees the refused payment in a block or waiting, so ordering it again reports its
    // arrival.
    await expect(build()).rejects.toEqual(new ArrivedPaymentException('ab'));
    // Else the next payment would take one of its coins.
    await vi.waitFor(() => expect(engine.valuesOf('keepCoins').at(-1)?.slice(1)).toEqual([['signed'], []]));
  },
);

test('a payment that was refused can be sent again, but not once the wallet is closed', async () => {
  const payment = await build();
  engine.answers.send = refused;
  await expect(payment.commit()).rejects.toThrow(TransactionException);
  expect(await activity()).toEqual([]);
  engine.answers.send = accepted;
  const late = await build();
  expect(await payment.commit()).toBe('ab');
  // Not awaited yet: the payment has to be turned down from the moment closing begins.
  const closing = wallet.close();
  await expect(late.commit()).rejects.toThrow(WalletClosedException);
  await closing;
});
