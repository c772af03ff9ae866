import { expect, test, vi } from 'vitest';
import { unusedTronAddress } from '../../address/codecs/unused_tron_address';
import { NetworkException, WalletClosedException } from '../../error/exceptions';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  RepeatedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import { writeJson } from '../../utils/write_json';
import { Node } from '../node';
import { activityOf, totalOf } from '../testing/token_wallet_parts';
import { trx } from './stage_tron_transfer';
import { oneDollar, oneTrx, startTronWorld, usdt } from './testing/tron_world';
import { trc20ApproveData } from './trc20_call_data';
import type { TronWallet } from './tron_wallet';

// The pauses between two tries.
vi.mock('#/toolkit/timers', async (original) => ({
  ...(await original<typeof import('#/toolkit/timers')>()),
  delay: async () => {},
}));

const stranger = unusedTronAddress();
const send = '/wallet/broadcasthex';
const sun = 100n * oneTrx;
/** From then on nobody undoes the last block that could have had it. */
const expiryBlocks = 120;

const payTrx = (wallet: TronWallet, amount = oneTrx) =>
  wallet.buildRatePricedTransfer({ amount, asset: trx, destination: stranger });

test('a payment whose answer is lost counts as under way, and is never made twice', async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const payment = await payTrx(wallet);
  node.faults = { [send]: { losesAnswer: true } };
  const doubt = await payment.commit().catch((error) => error);
  expect(doubt).toBeInstanceOf(BroadcastUncertainException);
  expect(doubt.message).toContain(
    `No answer to the TRON send ${payment.id}: Couldn't reach the TRON network (`,
  );
  expect(doubt.txId).toBe(payment.id); // For the notes of whoever pays.
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneTrx, confirmations: 0 }, {}]);

  node.faults = {};
  await mine([wallet], 25);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneTrx, confirmations: 25 }, {}]);
  // In dollars, the same amount is another one by now.
  await expect(payTrx(wallet, oneTrx + 7n)).rejects.toEqual(new ArrivedPaymentException(payment.id));
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
  // Whoever orders it once more knows that, and wants another payment.
  await (await payTrx(wallet)).commit();
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(2n * oneTrx);
});

test('of two payments that were built for the same order, the second does not leave after a doubt', async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const [first, second] = [await payTrx(wallet), await payTrx(wallet, oneTrx + 1n)];
  node.faults = { [send]: { losesAnswer: true } };
  const outcomes = await Promise.allSettled([first.commit(), second.commit()]);
  expect(outcomes).toMatchObject([
    { reason: expect.any(BroadcastUncertainException) },
    { reason: expect.any(RepeatedPaymentException) },
  ]);
  node.faults = {};
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test('a payment that was cut short by the end of the app shows, and arrives once', async () => {
  const { chain, mine, node, walletAt, walletWith } = await startTronWorld();
  const killed = await walletWith({ sun });
  const payment = await payTrx(killed);
  node.methods[send] = () => new Promise(() => {});
  payment.commit().catch(() => {});
  await expect.poll(() => node.requests).toContain(send);
  delete node.methods[send];

  const wallet = walletAt();
  await wallet.open();
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneTrx, confirmations: 0 }, {}]);
  node.faults = { [send]: { status: 503 } };
  await expect(payTrx(wallet)).rejects.toEqual(
    new RepeatedPaymentException(`${payment.id} may still arrive`),
  );
  node.faults = {};
  await expect(payTrx(wallet)).rejects.toEqual(new ArrivedPaymentException(payment.id));
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test('what never reached the chain can be ordered again once it has expired, and is paid once', async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  node.faults = { [send]: { status: 503 } };
  await expect((await payTrx(wallet)).commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  await mine([wallet], expiryBlocks);
  node.faults = {};
  await (await payTrx(wallet)).commit();
  expect(await activityOf(wallet)).toMatchObject([
    { amount: -oneTrx, confirmations: 0 },
    { purpose: 'failed' },
    {},
  ]);
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test('a node that keeps no receipts is not believed that an expired payment never landed', async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const payment = await payTrx(wallet);
  node.faults = { [send]: { losesAnswer: true } };
  await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  node.faults = {};
  node.methods['/wallet/gettransactioninfobyid'] = () => ({});
  await mine([wallet], expiryBlocks);
  await expect(payTrx(wallet)).rejects.toEqual(new ArrivedPaymentException(payment.id));
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test('what an earlier version had sent without an answer is not paid twice', async () => {
  const { chain, clock, files, mine, walletAt, walletWith } = await startTronWorld();
  const killed = await walletWith({ sun });
  const payment = await payTrx(killed);
  const { expirationMs } = payment.signed.raw;
  await killed.close();
  const earlier = {
    txId: payment.id,
    unansweredKey: `${trx.id} ${stranger} ${oneTrx}`,
    assetId: trx.id,
    amount: `${oneTrx}`,
    purpose: null,
    quotedFeeSun: `${payment.fee}`,
    expiresAtMs: expirationMs,
    createdAt: clock.now(),
    isToSelf: false,
  };
  const path = '/support/wallet_1.tron.json';
  await files.writeText(path, writeJson([earlier]));

  const wallet = walletAt();
  await wallet.open();
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneTrx, fee: payment.fee }, {}]);
  await expect(payTrx(wallet)).rejects.toEqual(
    new RepeatedPaymentException(`${payment.id} may still arrive`),
  );
  expect(await files.exists(path)).toBe(false);
  await wallet.startSync();
  await mine([wallet], expiryBlocks);
  await (await payTrx(wallet)).commit();
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test('at a node that tells of no transaction, the history does', async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const closed = { status: 200, body: 'this API is closed because this node is a lite fullnode' };
  const lookUps = {
    '/wallet/gettransactioninfobyid': closed,
    '/wallet/gettransactionbyid': closed,
  };
  node.faults = { ...lookUps, [send]: { losesAnswer: true } };
  const payment = await payTrx(wallet);
  await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  node.faults = lookUps;
  await mine([wallet], expiryBlocks);
  expect(await totalOf(wallet)).toBe(sun - payment.amount - payment.fee);
  await expect(payTrx(wallet)).rejects.toEqual(new ArrivedPaymentException(payment.id));

  node.faults = { ...lookUps, [send]: { status: 503 } };
  const lost = await payTrx(wallet);
  await expect(lost.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  await mine([wallet], expiryBlocks);
  node.faults = lookUps;
  await (await payTrx(wallet)).commit();
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(2n * oneTrx);
});

test('an unclear payment shows as failed when it can not come any more, also while the wallet is closed', async () => {
  const { mine, node, walletAt, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  node.faults = { [send]: { status: 503 } };
  await expect((await payTrx(wallet)).commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  await mine([wallet], expiryBlocks - 2);
  expect(await activityOf(wallet)).toHaveLength(2);
  await wallet.close();
  await mine([], 2);
  const again = walletAt();
  await again.open();
  await again.startSync();
  await again.syncNow();
  expect(await activityOf(again)).toMatchObject([{ fee: 0n, purpose: 'failed' }, {}]);
  expect(await totalOf(again)).toBe(sun);
});

test('a payment that waited on the review page is signed anew, but not for a higher fee', async () => {
  const { chain, clock, mine, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const [payment, dearer] = [await payTrx(wallet), await payTrx(wallet, 2n * oneTrx)];
  const { id } = payment;
  await chain.mine(expiryBlocks);
  clock.advance(270_000);
  expect(await payment.commit()).not.toBe(id);
  chain.prices.getCreateNewAccountFeeInSystemContract = 2_000_000;
  clock.advance(3_600_000);
  const refusal =
    'The network fee went up while this send waited for confirmation — go back and review it again';
  await expect(dearer.commit()).rejects.toEqual(new OutdatedTransactionException(refusal));
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test('a payment whose device sleeps for a day while it is signed anew does not leave', async () => {
  const { chain, clock, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const payment = await payTrx(wallet);
  clock.advance(270_000);
  const path = '/wallet/getnowblock';
  const { [path]: readBlock = () => {} } = node.methods;
  node.methods[path] = (params) => {
    node.methods[path] = readBlock;
    clock.advance(86_400_000);
    return readBlock(params);
  };
  await expect(payment.commit()).rejects.toBeInstanceOf(OutdatedTransactionException);
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(0n);
});

test('what never left can be sent again, but not once the wallet is closed', async () => {
  const { node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const [payment, late] = [await payTrx(wallet), await payTrx(wallet, 1n)];
  const goTo = (address: string) => wallet.connectToNode(new Node({ address, state: 'disconnected' }));
  await goTo('http://127.0.0.1:1'); // Where nobody listens.
  await expect(payment.commit()).rejects.toEqual(
    new NetworkException(
      "Couldn't reach the TRON network (the TRON node could not be reached — check your connection or switch nodes in Settings). Tap Send to try again — it won't be sent twice.",
    ),
  );
  expect(await activityOf(wallet)).toHaveLength(1);
  await expect(payTrx(wallet)).rejects.toBeInstanceOf(NetworkException);
  const call = { contract: usdt.contract ?? '', data: trc20ApproveData(stranger, 7n) };
  await expect(wallet.sendContractCall(call)).rejects.toBeInstanceOf(NetworkException);
  await goTo(node.url);
  expect(await Promise.all([payment.commit(), payment.commit()])).toEqual([payment.id, payment.id]);
  await wallet.close();
  await expect(late.commit()).rejects.toBeInstanceOf(WalletClosedException);
  expect(node.requests.filter((path) => path === send)).toHaveLength(1);
});

test('on a full disk nothing leaves, and people read why', async () => {
  const { files, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const payment = await payTrx(wallet);
  const disk = vi.spyOn(files, 'writeText').mockRejectedValue(new Error('the disk is full'));
  const call = { contract: usdt.contract ?? '', data: trc20ApproveData(stranger, 7n) };
  for (const refused of [payment.commit(), wallet.sendContractCall(call)]) {
    await expect(refused).rejects.toMatchObject({ reason: 'unrecorded' });
  }
  expect(node.requests).not.toContain(send);
  disk.mockRestore();
  expect(await payment.commit()).toBe(payment.id);
});

test('a node that can not hand payments on is left', async () => {
  const { chain, mine, node, otherUrls, startNode, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const payment = await payTrx(wallet);
  node.methods[send] = () => ({ code: 'SERVER_BUSY', message: '62757379' });
  await expect(payment.commit()).rejects.toThrow(
    'the TRON node could not relay the transaction (SERVER_BUSY: busy)',
  );
  otherUrls.push((await startNode()).url);
  await mine([wallet]);
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test.each([
  [{ code: 'SIGERROR' }, TransactionException, 'permissions have been moved to another key'],
  [{ code: 'BANDWITH_ERROR' }, InsufficientFundsException, 'Insufficient funds for this amount plus'],
  [
    { code: 'CONTRACT_VALIDATE_ERROR', message: '62616c616e6365206973206e6f742073756666696369656e742e' },
    InsufficientFundsException,
    'Insufficient funds for this amount plus',
  ],
  [
    { code: 'TAPOS_ERROR', message: '4f4b' },
    TransactionException,
    'The TRON network refused the transfer (TAPOS_ERROR): OK',
  ],
  [
    { code: 'TRANSACTION_EXPIRATION_ERROR' },
    OutdatedTransactionException,
    'The network refused the transaction as expired',
  ],
  [{}, BroadcastUncertainException, 'The TRON node refused: it said neither yes nor no'],
  [{ code: 'OTHER_ERROR' }, BroadcastUncertainException, 'could not relay the transaction (OTHER_ERROR'],
  [
    { Error: 'class java.lang.NullPointerException' },
    BroadcastUncertainException,
    'The TRON node refused: class',
  ],
])('a node that answers %j', async (answer, Refusal, message) => {
  const { node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  node.methods[send] = () => answer;
  const refusal = await (await payTrx(wallet)).commit().catch((error) => error);
  expect(refusal.constructor).toBe(Refusal);
  expect(refusal.message).toContain(message);
  expect(await activityOf(wallet)).toHaveLength(Refusal === BroadcastUncertainException ? 2 : 1);
});

test('a node that refuses what it has taken makes nobody pay twice', async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  const payment = await payTrx(wallet);
  node.faults = { [send]: { lie: { code: 'TAPOS_ERROR', message: '4f4b' } } };
  const pending = '/wallet/gettransactionfrompending';
  node.methods[pending] = () => {
    delete node.methods[pending]; // The next machine hears of it a little later.
    return {};
  };
  await expect(payment.commit()).resolves.toBe(payment.id);
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
  const other = await payTrx(wallet);
  node.faults = { ...node.faults, [pending]: { status: 504 } };
  await expect(other.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
});

test.each([
  ['lands all the same', true],
  ['waits for its block', false],
])('what all machines refuse and deny is not paid again when it %s', async (_, hasLanded) => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun });
  node.faults = { [send]: { lie: { code: 'TAPOS_ERROR', message: '4f4b' } } };
  const lookups = ['/wallet/gettransactionfrompending', '/wallet/gettransactionbyid'];
  for (const lookup of lookups) {
    node.methods[lookup] = () => ({});
  }
  const payment = await payTrx(wallet);
  await expect(payment.commit()).rejects.toThrow('The TRON network refused the transfer');
  node.faults = {};
  for (const lookup of lookups) {
    delete node.methods[lookup];
  }
  if (hasLanded) {
    await mine([wallet]);
  }
  await expect(payTrx(wallet)).rejects.toEqual(new ArrivedPaymentException(payment.id));
  await mine([wallet]);
  expect(await chain.balanceOf(stranger)).toBe(oneTrx);
});

test('a payment that can not work is refused before it is signed', async () => {
  const { chain, mine, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun, dollars: 5n * oneDollar });
  const poor = await walletWith({ dollars: oneDollar }, '/support/wallet_2');
  const pay = (from: TronWallet, amount: bigint, asset = usdt, destination = stranger) =>
    from.buildRatePricedTransfer({ amount, asset, destination });

  await expect(pay(wallet, 1n, usdt, stranger.toLowerCase())).rejects.toThrow(
    'That is not a valid TRON address',
  );
  await expect(pay(wallet, 1n, usdt, ` ${usdt.contract}`)).rejects.toMatchObject({ reason: 'mintAddress' });
  await expect(pay(wallet, 1n, trx, await wallet.getAddress())).rejects.toThrow(
    'TRON does not allow sending TRX to your own address',
  );
  await expect(pay(wallet, 0n)).rejects.toThrow('Enter an amount above zero');
  await expect(pay(wallet, 6n * oneDollar)).rejects.toEqual(
    new InsufficientFundsException('Insufficient USDT balance for this send'),
  );
  await expect(pay(wallet, sun, trx)).rejects.toBeInstanceOf(InsufficientFundsException);
  await expect(pay(poor, 1n, trx)).rejects.toThrow('This TRON address has no TRX yet');
  const shortfall = await pay(poor, 1n).catch((error) => error);
  expect(shortfall).toBeInstanceOf(NativeFeeShortfallException);
  expect(shortfall.missing).toBeGreaterThan(oneTrx);

  chain.refuse(usdt.contract ?? '', 'frozen');
  await mine([wallet]);
  await expect(pay(wallet, 1n)).rejects.toThrow('The token contract refused this transfer: frozen');
  const account = chain.accounts.get(await wallet.getAddress());
  Object.assign(account ?? {}, { threshold: 2 });
  await expect(pay(wallet, 1n, trx)).rejects.toThrow('permissions have been moved to another key');
});

test('a payment that fails on the chain costs its fee and nothing else', async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun, dollars: 5n * oneDollar });
  const order = { amount: 1n, asset: usdt, destination: stranger };
  const payment = await wallet.buildRatePricedTransfer(order);
  chain.refuse(usdt.contract ?? '', 'frozen');
  await payment.commit();
  await mine([wallet]);
  await expect(wallet.waitForReceipt(payment.id, 1_000)).resolves.toEqual({ isSuccess: false });
  const [failed, ...others] = await activityOf(wallet);
  expect(failed).toMatchObject({ amount: -0n, assetId: trx.id, purpose: 'failed', confirmations: 1 });
  expect(others).toHaveLength(2);
  node.blocksBehind = 1; // Whoever tries again must not read that it did arrive.
  await expect(wallet.buildRatePricedTransfer(order)).rejects.toThrow('refused this transfer: frozen');
});

test('a payment of tokens that finds no TRX left for its fee stays in the activity as failed', async () => {
  const { mine, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun, dollars: oneDollar });
  const order = { amount: oneDollar, destination: stranger };
  const rest = await wallet.buildRatePricedTransfer({ ...order, asset: trx, sweep: true });
  const payment = await wallet.buildRatePricedTransfer({ ...order, asset: usdt });
  await rest.commit(); // As a web page or another phone does right before.
  await payment.commit();
  await mine([wallet]);
  expect(await totalOf(wallet, trx)).toBe(0n);
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  expect(transfers.find(({ txId }) => txId === payment.id)).toMatchObject({ amount: 0n, purpose: 'failed' });
});
