/*
 * Checks that a Zano payment whose fate is unclear is neither lost nor made twice, through
 * repeated orders, restarts, node trouble and closing. Tests that compare balances use
 * startPaying(), which funds a wallet on a simulated ledger whose node can be told to spoil,
 * replace or refuse answers. Tests about the engine's calls use newZanoWallet(), whose engine
 * records them and can hold one back until the test resolves it. The usual course is to cause
 * trouble, order again, and compare what was sent or has arrived.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  EngineUnresponsiveException,
  NetworkException,
  RpcException,
  WalletClosedException,
  WalletException,
} from '../../error/exceptions';
import { PreHf4OutputsException } from '../../error/pre_hf4_outputs';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  OutdatedTransactionException,
  PendingTransactionException,
  RepeatedPaymentException,
  TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import { ZanoSendOptions } from '../chain_send_options';
import { SealedPaymentFiles } from '../payments/sealed_payment_files';
import { describePayment } from './describe_payment';
import { newZanoWallet } from './testing/new_zano_wallet';
import { oneZano, startZanoWorld } from './testing/zano_world';
import type { ZanoFfiWallet } from './zano_ffi_wallet';

/**
 * One hundredth of a ZANO: a wallet of ten that pays one is left with 9 * oneZano - fee, which is
 * 8.99 ZANO.
 */
const fee = oneZano / 100n;
const page = { limit: 10, offset: 0 };
const paymentsPath = '/support/wallet_1.payments.json';
/**
 * A clear no from the node, in contrast to a lost or unreadable answer.
 */
const refusal = { result: { outcome: 'refused', reason: 'the pool is full' } };

const transfer = (destination: string, amount = oneZano) => ({
  amount,
  assetId: '',
  comment: '',
  destination,
  fee,
  options: new ZanoSendOptions(),
});

/** A wallet with ten coins of one ZANO, and somebody to pay. */
async function startPaying() {
  const world = await startZanoWorld();
  const wallet = world.walletAt();
  await wallet.generate();
  // Ten separate coins and not one of ten, so a payment can hold back some while the others stay
  // spendable.
  await world.fund(await wallet.getAddress(), ...Array(10).fill(oneZano));
  await world.sync(wallet);
  const payee = world.newAddress();
  return {
    ...world,
    wallet,
    payee,
    received: () => world.heldBy(payee),
    // Opens a new wallet object at the same path. The tests call killApp() first, so what it knows
    // must come from the disk or the ledger.
    async reopened(): Promise<ZanoFfiWallet> {
      const next = world.walletAt();
      await next.open();
      await world.sync(next);
      return next;
    },
  };
}

async function zanoOf(wallet: ZanoFfiWallet): Promise<bigint> {
  return [...(await wallet.getBalances()).values()].reduce((sum, { total }) => sum + total, 0n);
}

// With lostAnswers the node does its work and only the reply is spoiled; with replies the answer
// is given in its place and nothing gets through. The wallet can't tell the two apart and must
// treat them alike.
test.each([
  ['is lost', { lostAnswers: { send_transaction: '' } }],
  ['is lost before anything left', { replies: { send_transaction: '' } }],
  ['can not be read', { lostAnswers: { send_transaction: '{"result":{"outcome"' } }],
  ['says neither yes nor no', { replies: { send_transaction: {} } }],
])('after an answer that %s the same order is stopped once, and paid once', async (_, trouble) => {
  const { configure, payee, received, wallet } = await startPaying();
  configure(trouble);
  // Caught as a value, because its txId is compared with later results.
  const unclear = await wallet.submitTransfer(transfer(payee)).catch((error) => error);
  expect(unclear).toBeInstanceOf(BroadcastUncertainException);
  configure({});
  // What was entered in dollars is another amount by now.
  const again = wallet.submitTransfer(transfer(payee, oneZano + 5n));
  // The second order is stopped and names the first transaction. Where nothing had left, the first
  // one goes out now, so the payee holds exactly oneZano and not oneZano + 5n.
  await expect(again).rejects.toEqual(new ArrivedPaymentException(unclear.txId));
  expect(await received()).toBe(oneZano);
  expect((await wallet.getTransfersPage(page)).transfers).toMatchObject([
    { txId: unclear.txId, amount: oneZano, incoming: false },
    { incoming: true },
  ]);
  // The user has been told once, so the same order now counts as a new payment: 1 + 1 = 2 ZANO.
  await wallet.submitTransfer(transfer(payee));
  expect(await received()).toBe(2n * oneZano);
});

test('a payment of which nobody knows goes out again when the app was killed, and then the user is told', async () => {
  const { configure, files, heldBy, killApp, payee, received, reopened, wallet } = await startPaying();
  configure({ replies: { send_transaction: '' } });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(BroadcastUncertainException);
  // The node still gives no usable answer, so the repeat is held back without being called
  // arrived.
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(RepeatedPaymentException);
  // The record is sealed, so the payee's address can't be read in the file.
  expect(await files().readText(paymentsPath)).not.toContain(payee);
  const address = await wallet.getAddress();
  await killApp();

  const next = await reopened();
  // The engine was started anew, and keeps back the coins all the same.
  expect(await zanoOf(next)).toBe(9n * oneZano - fee);
  // The payee has nothing yet, but the payment must already stand in the history.
  expect((await next.getTransfersPage(page)).transfers[0]).toMatchObject({
    amount: oneZano,
    confirmations: 0,
  });
  expect(await received()).toBe(0n);
  configure({});
  // The node works again, so the repeated order brings the recorded transaction through and makes
  // no second one.
  await expect(next.submitTransfer(transfer(payee))).rejects.toThrow(ArrivedPaymentException);
  expect(await received()).toBe(oneZano);
  expect(await heldBy(address)).toBe(await zanoOf(next));
});

test('an engine that could not be told what is under way when the wallet opened hears it later', async () => {
  const { configure, killApp, payee, reopened, sync, wallet } = await startPaying();
  const unsent = { send_transaction: '' };
  configure({ replies: unsent });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(BroadcastUncertainException);
  await killApp();
  // Now keep_transactions fails too, so open() can't tell the engine which coins are taken, and
  // the balance still shows all ten.
  configure({ replies: { ...unsent, keep_transactions: '' } });
  const next = await reopened();
  expect(await zanoOf(next)).toBe(10n * oneZano);
  configure({ replies: unsent });
  await sync(next);
  // Sending still fails, so the lower balance comes from the engine being told and not from an
  // arrival. Polled, as the wallet doesn't await this work after a sync.
  await expect.poll(() => zanoOf(next)).toBe(9n * oneZano - fee);
});

test('a record that was damaged holds nothing up', async () => {
  const { configure, files, killApp, password, payee, received, reopened, wallet } = await startPaying();
  configure({ replies: { send_transaction: '' } });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(BroadcastUncertainException);
  await killApp();
  configure({});
  const sealed = new SealedPaymentFiles(files(), password);
  const text = await sealed.readText(paymentsPath);
  // Keeps the first 90 characters of raw and puts an x in place of the next, so the length stays
  // the same. Writing through the sealed files keeps the seal whole and damages only the record
  // inside.
  await sealed.writeText(paymentsPath, text.replace(/("raw":"\w{90})./, '$1x'));
  const next = await reopened();
  // The damaged payment holds back no coins, and the next order is paid without being stopped
  // first.
  expect(await zanoOf(next)).toBe(10n * oneZano);
  await next.submitTransfer(transfer(payee));
  expect(await received()).toBe(oneZano);
});

test.each([
  ['refuses', { replies: { send_transaction: refusal } }, TransferRejectedException],
  [
    'refuses, as its coins are spent',
    { replies: { send_transaction: { result: { outcome: 'refused', reason: 'key image is spent' } } } },
    PendingTransactionException,
  ],
  ['is out of reach', { isOffline: true }, NetworkException],
])(
  'what a node that %s did not take has cost nothing, and can be ordered again',
  async (_, trouble, kind) => {
    const { configure, payee, received, sync, wallet } = await startPaying();
    configure(trouble);
    // Eight of ten coins: if the first attempt kept its coins, too few would be left to build the
    // second.
    const all = 8n * oneZano;
    const order = transfer(payee, all);
    for (let attempt = 0; attempt < 2; attempt += 1) {
      await expect(wallet.submitTransfer(order)).rejects.toThrow(kind);
      expect(await zanoOf(wallet)).toBe(10n * oneZano);
    }
    configure({});
    // Gives the wallet the chance to send something left over; nothing may arrive from the two
    // failed orders.
    await sync(wallet);
    expect(await received()).toBe(0n);
    await wallet.submitTransfer(order);
    expect(await received()).toBe(all);
  },
);

test('a node that refuses what it has taken is not believed', async () => {
  const { configure, payee, received, wallet } = await startPaying();
  // The node takes the transaction but answers with a refusal. The transfer must still resolve, as
  // an error would invite the user to pay again.
  configure({ lostAnswers: { send_transaction: refusal } });
  await wallet.submitTransfer(transfer(payee));
  expect(await received()).toBe(oneZano);
});

test('what a node refuses and denies, and passes on a moment later, is not paid again', async () => {
  const { configure, files, password, payee, received, wallet } = await startPaying();
  configure({ replies: { send_transaction: refusal } });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(TransferRejectedException);
  // A refused payment stays in the record with its id and its raw transaction, which the test
  // needs to pass it on later.
  const [{ raw, txId }] = JSON.parse(await new SealedPaymentFiles(files(), password).readText(paymentsPath));
  configure({});
  await wallet.invokeRaw('send_transaction', { tx_blob: raw });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toEqual(new ArrivedPaymentException(txId));
  expect(await received()).toBe(oneZano);
});

test('no refusal ends a payment that can still arrive', async () => {
  const { clock, configure, payee, received, wallet } = await startPaying();
  configure({ replies: { send_transaction: '' } });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(BroadcastUncertainException);
  // This refusal says nothing about the first attempt, whose answer was lost, so the order stays
  // blocked.
  configure({ replies: { send_transaction: refusal } });
  // Fifty minutes, after which the payment is still not given up.
  clock.advance(3_000_000);
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(RepeatedPaymentException);
  configure({});
  clock.advance(2_000);
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(ArrivedPaymentException);
  expect(await received()).toBe(oneZano);
});

test('what nobody has when the app opens a day later never leaves, nor arrives beside the next payment', async () => {
  const { clock, configure, files, killApp, password, payee, received, reopened, sync, wallet } =
    await startPaying();
  configure({ replies: { send_transaction: '' } });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(BroadcastUncertainException);
  const [{ raw }] = JSON.parse(await new SealedPaymentFiles(files(), password).readText(paymentsPath));
  await killApp();
  configure({});
  // A whole day, in contrast to the fifty minutes of the test above.
  clock.advance(86_400_000);
  const next = await reopened();
  // Each look lets a minute pass and syncs, so the wallet can find out step by step that the
  // payment is gone.
  const balanceLater = async () => {
    clock.advance(60_000);
    await sync(next);
    return zanoOf(next);
  };
  await expect.poll(balanceLater).toBe(10n * oneZano);
  expect(await received()).toBe(0n);

  await next.submitTransfer(transfer(payee));
  // Another node had it all the while.
  expect(await next.invokeRaw('send_transaction', { tx_blob: raw })).toMatchObject({ outcome: 'refused' });
  expect(await received()).toBe(oneZano);
});

test('a wallet that has yet to read the last blocks gives up no payment', async () => {
  const { clock, configure, killApp, payee, walletAt, wallet } = await startPaying();
  configure({ replies: { send_transaction: '' } });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(BroadcastUncertainException);
  await killApp();
  clock.advance(86_400_000);
  const next = walletAt();
  // Opened without the sync that reopened() does, so the wallet can't know whether a newer block
  // holds the payment.
  await next.open();
  for (let look = 0; look < 2; look += 1) {
    await expect(next.submitTransfer(transfer(payee))).rejects.toThrow(RepeatedPaymentException);
    clock.advance(60_000);
  }
});

test('a payment that was unclear stands once in a long history, also after a restart', async () => {
  const { configure, fund, killApp, ledger, payee, reopened, sync, wallet } = await startPaying();
  configure({ lostAnswers: { send_transaction: '' } });
  // The node has the transaction although its answer was lost, so both the wallet's record and the
  // ledger know of it.
  const { txId } = await wallet.submitTransfer(transfer(payee)).catch((error) => error);
  configure({});
  await ledger.mine(12);
  await sync(wallet);
  const address = await wallet.getAddress();
  // Ten newer receipts fill a page of ten and push the payment on to a later one. Adding it to the
  // first page from the record as well would list it twice.
  for (let receipt = 0; receipt < 10; receipt += 1) {
    await fund(address, oneZano);
  }
  await killApp();
  const next = await reopened();
  const ids: string[] = [];
  for (let offset = 0, hasOlder = true; hasOlder; offset += 10) {
    const { transfers, ...rest } = await next.getTransfersPage({ limit: 10, offset });
    ids.push(...transfers.map((one) => one.txId));
    // The parentheses are needed, as a statement that begins with a brace is read as a block.
    ({ hasOlder } = rest);
  }
  expect(ids.filter((id) => id === txId)).toHaveLength(1);
});

test('what can not be written down does not leave, and its coins are free', async () => {
  const { engine, files, wallet } = newZanoWallet();
  await wallet.open();
  // Set after open(), so the failure hits the writing of the payment and not the opening.
  files.fail = (operation) => (operation === 'writeText' ? new Error('the disk is full') : null);
  const paying = wallet.submitTransfer(transfer('ZxSomebody'));
  await expect(paying).rejects.toMatchObject({ reason: 'unrecorded' });
  expect(engine.names).not.toContain('send_transaction');
  // The empty list tells the engine that no payment is under way, which frees the coins of the one
  // just built.
  await expect.poll(() => engine.calls.at(-1)).toMatchObject(['keep_transactions', 1, { tx_blobs: [] }]);
});

test('an engine that is too busy to build a payment is given up, and sends none later', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { engine, wallet } = newZanoWallet();
  await wallet.open();
  const building = engine.holdNext('build_transaction');
  // The catch is attached at once, or the rejection would go unhandled while the timers move on.
  const paying = wallet.submitTransfer(transfer('ZxSomebody')).catch((error) => error);
  await vi.advanceTimersByTimeAsync(90_000);
  expect(await paying).toBeInstanceOf(EngineUnresponsiveException);
  // The engine answers after all, but nobody waits any more, so the built payment must be dropped.
  building.resolve();
  await vi.advanceTimersByTimeAsync(1_000);
  expect(engine.names).not.toContain('send_transaction');
});

test.each(['build_transaction', 'send_transaction'])(
  'a payment whose device sleeps for a day during "%s" does not leave',
  async (method) => {
    const { clock, engine, wallet } = newZanoWallet();
    await wallet.open();
    const call = engine.holdNext(method);
    const paying = wallet.submitTransfer(transfer('ZxSomebody')).catch((error) => error);
    // The clock may jump only when the held call has begun, or the sleep would not fall within it.
    await expect.poll(() => engine.names).toContain(method);
    clock.advance(86_400_000);
    engine.answers.send_transaction = { outcome: 'unsent', reason: 'too late' };
    call.resolve();
    expect(await paying).toBeInstanceOf(OutdatedTransactionException);
    const sends = engine.calls.filter(([name]) => name === 'send_transaction');
    // It tells the engine how long somebody waits for it.
    expect(sends.map(([, , params]) => params)).toEqual(
      method === 'send_transaction' ? [{ tx_blob: '00', within_ms: 3_600_000 }] : [],
    );
  },
);

test('a payment that nobody answers holds up no other one, and is not made twice', async () => {
  const { engine, wallet } = newZanoWallet();
  await wallet.open();
  const answer = engine.holdNext('send_transaction');
  const paying = wallet.submitTransfer(transfer('ZxSomebody'));
  await vi.waitFor(() => expect(engine.names).toContain('send_transaction'));
  // Stopped while the first answer is still held back, so the check doesn't wait for it.
  await expect(wallet.submitTransfer(transfer('ZxSomebody'))).rejects.toThrow(RepeatedPaymentException);
  // The second payment needs an id and a transaction of its own, or it could not be told from the
  // first, 'ab'.
  engine.answers.build_transaction = { tx_id: 'cd', tx_blob: '01', fee: 1 };
  expect(await wallet.submitTransfer(transfer('ZxSomebodyElse'))).toBe('cd');
  answer.resolve();
  expect(await paying).toBe('ab');
});

test('a payment that is built when the wallet closes does not leave', async () => {
  const { engine, wallet } = newZanoWallet();
  await wallet.open();
  const building = engine.holdNext('build_transaction');
  const paying = wallet.submitTransfer(transfer('ZxSomebody')).catch((error) => error);
  await expect.poll(() => engine.names).toContain('build_transaction');
  // Not awaited yet, so the build is answered only after the close has begun.
  const closing = wallet.close();
  building.resolve();
  expect(await paying).toBeInstanceOf(WalletClosedException);
  await closing;
  expect(engine.names).not.toContain('send_transaction');
});

test('a sent payment that a node loses goes out again', async () => {
  const { clock, configure, payee, received, sync, wallet } = await startPaying();
  // The node accepts the transaction and then loses it, so the order succeeds and no error warns
  // the wallet.
  configure({ losesTransactions: true });
  await wallet.submitTransfer(transfer(payee));
  expect(await zanoOf(wallet)).toBe(9n * oneZano - fee);
  expect(await received()).toBe(0n);
  configure({});
  // After a minute and a second the next sync makes the wallet look again and send the payment
  // once more.
  clock.advance(61_000);
  await sync(wallet);
  await expect.poll(received).toBe(oneZano);
});

test('a sent payment whose coins another device has spent shows as failed, and not in the balance', async () => {
  const { configure, heldBy, ledger, newAddress, payee, received, sync, wallet, walletAt } =
    await startPaying();
  configure({ losesTransactions: true });
  // The two payments can't both stand: 8 ZANO and the fee need nine of the ten coins, 9 ZANO and
  // the fee need all ten.
  const txId = await wallet.submitTransfer(transfer(payee, 8n * oneZano));
  configure({});
  // A wallet restored from the same seed at another path plays the other device.
  const second = walletAt('/support/wallet_2');
  await second.restore({ seed: await wallet.getRestoreInfo(''), passphrase: '' });
  await sync(second);
  await second.submitTransfer(transfer(newAddress(), 9n * oneZano));
  await ledger.mine(1);
  await sync(wallet);
  const failed = () => wallet.getTransfersPage(page).then(({ transfers }) => transfers);
  await expect.poll(failed).toContainEqual(expect.objectContaining({ txId, purpose: 'failed' }));
  expect(await received()).toBe(0n);
  expect(await zanoOf(wallet)).toBe(await heldBy(await wallet.getAddress()));
});

test('whoever registers an alias again after a doubt gets the first registration', async () => {
  const { configure, ledger, wallet } = await startPaying();
  const registration = { address: await wallet.getAddress(), alias: 'alice1' };
  configure({ replies: { send_transaction: '' } });
  // A repeated registration is not answered with RepeatedPaymentException as a transfer is; the
  // doubt itself is reported each time.
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await expect(wallet.registerAlias(registration)).rejects.toThrow(BroadcastUncertainException);
  }
  configure({});
  // Resolves with the id where a transfer would throw ArrivedPaymentException.
  const txId = await wallet.registerAlias(registration);
  await ledger.height();
  expect(ledger.aliases.get('alice1')?.id).toBe(txId);
});

test('also when nodes have refused several, and one of them was passed on', async () => {
  const { configure, files, ledger, password, wallet } = await startPaying();
  const registration = { address: await wallet.getAddress(), alias: 'alice1' };
  configure({ replies: { send_transaction: refusal } });
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await expect(wallet.registerAlias(registration)).rejects.toThrow(TransferRejectedException);
  }
  configure({});
  const [{ raw, txId }] = JSON.parse(await new SealedPaymentFiles(files(), password).readText(paymentsPath));
  await wallet.invokeRaw('send_transaction', { tx_blob: raw });
  // Must give the id of the registration that was passed on, not of a newer one.
  expect(await wallet.registerAlias(registration)).toBe(txId);
  await ledger.height();
  expect(ledger.aliases.get('alice1')?.id).toBe(txId);
});

test.each([
  ['', []],
  [', also with a grain for somebody else', [1n]],
])('a web page pays by the same rule%s, and gets the answer that it expects', async (_, grains) => {
  const { configure, payee, received, wallet } = await startPaying();
  const address = await wallet.getAddress();
  // One unit for the wallet's own address; this extra destination must not make the order pass for
  // a different one.
  const others = grains.map((amount) => ({ address, amount, asset_id: '' }));
  const params = { destinations: [...others, { address: payee, amount: oneZano, asset_id: '' }], fee };
  configure({ lostAnswers: { send_transaction: '' } });
  await expect(wallet.submitTransfer(transfer(payee))).rejects.toThrow(BroadcastUncertainException);
  configure({});
  // The order came first from submitTransfer(), and must be recognised here in the engine's own
  // form.
  await expect(wallet.invokeRaw('transfer', params)).rejects.toThrow(ArrivedPaymentException);
  expect(await wallet.invokeRaw('transfer', params)).toEqual({ tx_hash: expect.stringMatching(/^\w{64}$/) });
  expect(await received()).toBe(2n * oneZano);
  // Another spending method returns its id under another key, tx_id in place of tx_hash.
  const burn = { asset_id: '', burn_amount: 5, native_amount: 0, fee };
  expect(await wallet.invokeRaw('burn_asset', burn)).toEqual({ tx_id: expect.any(String) });
});

test('a payment to two who get the same is the same one in whatever order they are named', () => {
  // The amounts are equal on purpose, so sorting by amount alone would not bring the two lists
  // into one order.
  const destinations = ['ZxA', 'ZxB'].map((address) => ({ address, amount: 5n, asset_id: '' }));
  const orders = [destinations, destinations.toReversed()].map(
    (both) => describePayment('transfer', { destinations: both }).wish.order,
  );
  expect(orders[0]).toBe(orders[1]);
});

test('the order is written as the engine reads it', async () => {
  const { engine, wallet } = newZanoWallet();
  await wallet.open();
  expect(await wallet.submitTransfer({ ...transfer('ZxA', 5n), assetId: 'd6', comment: 'rent' })).toBe('ab');
  // Takes the latest build, as the test makes two; the third item of a call holds its parameters.
  const built = () => engine.calls.filter(([name]) => name === 'build_transaction').at(-1)?.[2];
  const params = {
    destinations: [{ amount: 5, address: 'ZxA', asset_id: 'd6' }],
    fee: Number(fee),
    mixin: 15,
    payment_id: '',
    hide_receiver: true,
    push_payer: false,
  };
  // Amounts are bigint on this side and plain numbers for the engine, so 5n becomes 5.
  expect(built()).toEqual({ method: 'transfer', params: { ...params, comment: 'rent' } });
  // The first payment was answered clearly, so this one is not stopped. With an empty comment, no
  // comment value is sent.
  await wallet.submitTransfer({ ...transfer('ZxA', 5n), assetId: 'd6' });
  expect(built()).toEqual({ method: 'transfer', params });
});

// Each row pairs an answer to build_transaction with the error it must become. An error can be an
// object or a bare text, and the last row has a number for an id.
test.each([
  ['a refusal', { error: { code: -4, message: 'not enough money' } }, RpcException],
  ['outputs that are too old', { error: 'Daemon returned 1 bare output' }, PreHf4OutputsException],
  ['a lost node', { error: { code: -1, message: 'no connection to daemon' } }, NetworkException],
  ['no answer', '', WalletException],
  ['an answer without an id', { tx_id: 5, tx_blob: '00' }, TransactionException],
])('a payment that can not be built for %s has not left', async (_, answer, kind) => {
  const { engine, wallet } = newZanoWallet();
  engine.answers.build_transaction = answer;
  await wallet.open();
  const failure = await wallet.submitTransfer(transfer('ZxSomebody')).catch((error) => error);
  expect(failure).toBeInstanceOf(kind);
  // The check above also passes for subclasses, so this one rules out the error which says that a
  // payment may have left.
  expect(failure).not.toBeInstanceOf(BroadcastUncertainException);
  expect(engine.names).not.toContain('send_transaction');
});
