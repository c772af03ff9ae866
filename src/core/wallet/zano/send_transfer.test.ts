/*
 * Runs `sendTransfer` against small workers that either answer or fail. It pins down the
 * parameters sent, the range checks made before any call, and the error that each outcome ends in.
 * What counts is the line between a clear refusal, which keeps its meaning, and an unclear
 * outcome, which must become a `BroadcastUncertainException`.
 */
import { expect, test, vi } from 'vitest';
import { RpcException, WalletClosedException, WalletException } from '../../error/exceptions';
import { PreHf4OutputsException } from '../../error/pre_hf4_outputs';
import { BroadcastUncertainException } from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { sendTransfer } from './send_transfer';

/**
 * Valid as it stands; each test changes only what it is about.
 */
const order = { amount: 5n, assetId: 'd6', comment: '', destination: 'ZxA', fee: 10_000_000_000n };

const answering = (reply: JsonObject) => ({ invoke: vi.fn(async () => reply), isClosing: false });
const failing = (error: Error, isClosing = false) => ({ invoke: () => Promise.reject(error), isClosing });

test('the order is written as the engine reads it', async () => {
  // A null `tx_hash` gives way to `txid`.
  const worker = answering({ tx_hash: null, txid: 'ab' });
  expect(await sendTransfer(worker, { ...order, comment: 'rent' })).toBe('ab');
  expect(worker.invoke).toHaveBeenCalledWith('transfer', {
    destinations: [{ amount: 5n, address: 'ZxA', asset_id: 'd6' }],
    fee: 10_000_000_000n,
    mixin: 15,
    payment_id: '',
    hide_receiver: true,
    push_payer: false,
    comment: 'rent',
  });
  // An empty comment must not be sent as empty text.
  await sendTransfer(worker, order);
  expect(worker.invoke).toHaveBeenLastCalledWith('transfer', expect.not.objectContaining({ comment: '' }));
});

// 2^63 is one more than the largest signed 64-bit integer.
test.each([
  [{ amount: 2n ** 63n }, 'Zano amount does not fit in a 64-bit integer'],
  [{ fee: -1n }, 'Zano fee does not fit in a 64-bit integer'],
])('%o never reaches the engine', async (change, message) => {
  const worker = answering({});
  await expect(sendTransfer(worker, { ...order, ...change })).rejects.toThrow(new WalletException(message));
  expect(worker.invoke).not.toHaveBeenCalled();
});

// The engine raised no error here, so the money may be gone. A `tx_hash` of the wrong type is not
// passed over in favour of `txid`.
test.each([{}, { tx_hash: '' }, { tx_hash: 5, txid: 'ab' }])(
  'after the answer %j the payment may be on its way',
  async (reply) => {
    await expect(sendTransfer(answering(reply), order)).rejects.toThrow(
      new BroadcastUncertainException('transfer did not return a tx hash'),
    );
  },
);

/**
 * This refusal is known by its text alone, which here follows the prefix of the failed call.
 */
const oldOutputs = 'Zano invoke "transfer" failed: Daemon returned 1 bare output';

// An empty response and a lost connection leave the outcome open. A closed wallet doesn't, as the
// engine never saw the order.
test.each([
  [new RpcException('not enough money'), RpcException],
  [new RpcException(oldOutputs), PreHf4OutputsException],
  [new WalletException('returned an empty response'), BroadcastUncertainException],
  [new RpcException('no connection to daemon'), BroadcastUncertainException],
  [new WalletClosedException('Wallet operation attempted during teardown'), WalletClosedException],
])('%s is told as it is', async (error, expected) => {
  const failure = await sendTransfer(failing(error), order).catch((reason) => reason);
  // Compares the exact class; an `instanceof` check would let subclasses pass.
  expect(failure.constructor).toBe(expected);
  expect(failure.message).toBe(error.message);
});

test('the refusal of an engine that the wallet was taken from may be none', async () => {
  // With `isClosing` false this same error would be a plain refusal.
  await expect(sendTransfer(failing(new RpcException('no such wallet'), true), order)).rejects.toThrow(
    BroadcastUncertainException,
  );
});
