import { expect, test, vi } from 'vitest';
import { delay } from '#/toolkit/timers';
import type { EthereumChain } from '../../../../practice/ethereum/ethereum_chain';
import type { EthereumNode } from '../../../../practice/ethereum/ethereum_node';
import { RpcError } from '../../../../practice/servers/json_rpc';
import { AppException, NetworkException, WalletClosedException } from '../../error/exceptions';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  PendingTransactionException,
  RepeatedPaymentException,
  ReplacedPaymentException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import { writeJson } from '../../utils/write_json';
import { erc20ApproveCallData } from '../accounts/erc20_call_data';
import { Node } from '../node';
import type { PendingTransaction } from '../pending_transaction';
import { activityOf, totalOf } from '../testing/token_wallet_parts';
import type { EvmWallet } from './evm_wallet';
import { bigIntToHex } from './hex_quantity';
import { ether, oneEther, startEthereumWorld, usdt } from './testing/ethereum_world';

const stranger = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const dollar = 1_000_000n;
const send = 'eth_sendRawTransaction';

const payEther = (wallet: EvmWallet, amount = oneEther / 10n) =>
  wallet.buildRatePricedTransfer({ amount, asset: ether, destination: stranger, feeRate: 3 });

/** What the stranger has. */
const receivedOn = async (chain: EthereumChain) =>
  BigInt(String(await chain.call('eth_getBalance', stranger, 'latest')));

/** Sends it while the node fails at that. Unless told otherwise, the node takes it and says nothing. */
async function sendInDoubt(
  payment: PendingTransaction,
  node: EthereumNode,
  fault: EthereumNode['faults'][string] = { losesAnswer: true },
): Promise<void> {
  node.faults = { [send]: fault };
  await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  node.faults = {};
}

/** The same account on two devices, of which each has built a payment with the same number. */
async function startRivals() {
  const world = await startEthereumWorld();
  const wallet = await world.walletWith({ wei: oneEther });
  const twin = world.walletAt('/support/wallet_2');
  await twin.restore({ seed: await wallet.getRestoreInfo(), passphrase: '' });
  return { ...world, wallet, ours: await payEther(wallet), theirs: await payEther(twin, 1n) };
}

/** The account's number is told late: after this has happened, when the node was asked for more by then. */
function whileAsked(chain: EthereumChain, happen: () => Promise<unknown>): void {
  const forward = chain.forward.bind(chain);
  let isBuilding = false;
  let end: Promise<unknown> | null = null;
  vi.spyOn(chain, 'forward').mockImplementation(async (body) => {
    isBuilding ||= body.includes('eth_estimateGas');
    if (body.includes('eth_getTransactionCount')) {
      await delay(200);
      end ??= isBuilding ? happen() : null;
      await end;
    }
    return forward(body);
  });
}

test('all there is does not include what a payment spends that is mined just now', async () => {
  const { chain, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  await (await payEther(wallet, oneEther / 2n)).commit();
  whileAsked(chain, () => chain.mine());
  const order = { amount: 0n, asset: ether, destination: stranger, feeRate: 3, sweep: true };
  await expect(wallet.buildRatePricedTransfer(order)).rejects.toBeInstanceOf(PendingTransactionException);
});

test('a payment whose answer is lost counts as under way, and is never made twice', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);

  node.faults = { [send]: { losesAnswer: true } };
  const doubt = await payment.commit().catch((error) => error);
  expect(doubt).toBeInstanceOf(BroadcastUncertainException);
  expect(doubt.message).toContain(`No answer to the Ethereum send ${payment.id}: `);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -payment.amount, confirmations: 0 }, {}]);
  // "Wait, and try again" would make them pay twice.
  await expect(payEther(wallet)).rejects.toBeInstanceOf(RepeatedPaymentException);

  node.faults = {};
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(payment.amount);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -payment.amount, confirmations: 1 }, {}]);
});

test.each([
  ['Ether', ether, []],
  ['a token', usdt, ['eth_call']],
])(
  'a node that takes long for its answers is asked all at once for a payment of %s',
  async (_, asset, more) => {
    const { node, walletWith } = await startEthereumWorld();
    const wallet = await walletWith({ wei: oneEther, dollars: dollar });
    node.requests.length = 0;
    node.isSilent = true;
    const order = { amount: dollar, asset, destination: stranger, feeRate: 3 };
    wallet.buildRatePricedTransfer(order).catch(() => {});
    const count = 'eth_getTransactionCount';
    const asked = [...more, 'eth_estimateGas', 'eth_feeHistory', 'eth_getBalance', count, count];
    await expect.poll(() => [...node.requests].sort()).toEqual(asked);
  },
);

test('two taps send once', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const payment = await payEther(await walletWith({ wei: oneEther }));
  expect(await Promise.all([payment.commit(), payment.commit()])).toEqual([payment.id, payment.id]);
  expect(node.requests.filter((method) => method === send)).toHaveLength(1);
});

test('a payment whose device sleeps for a day while nodes are asked does not leave', async () => {
  const { clock, node, walletWith } = await startEthereumWorld();
  const payment = await payEther(await walletWith({ wei: oneEther }));
  node.methods.eth_feeHistory = () => {
    clock.advance(86_400_000);
    return { baseFeePerGas: ['0x1', '0x1'], gasUsedRatio: [0.5], reward: [['0x1']] };
  };
  await expect(payment.commit()).rejects.toBeInstanceOf(OutdatedTransactionException);
  expect(node.requests).not.toContain(send);
});

test('of two payments that leave at once, the one that offers more does not take the place of the first', async () => {
  const { chain, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const first = await payEther(wallet);
  const second = await wallet.buildRatePricedTransfer({
    amount: 1n,
    asset: ether,
    destination: stranger,
    feeRate: 30,
  });
  const outcomes = await Promise.allSettled([first.commit(), second.commit()]);
  expect(outcomes).toMatchObject([{ value: first.id }, { reason: expect.any(PendingTransactionException) }]);
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(first.amount);
});

test('a payment that was built before another one left does not take its place', async () => {
  const { chain, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const [first, second] = [await payEther(wallet), await payEther(wallet, 1n)];
  await first.commit();
  await chain.call('anvil_dropTransaction', first.id); // The wallet brings it back.
  await expect(second.commit()).rejects.toBeInstanceOf(PendingTransactionException);
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(first.amount);
  await expect(second.commit()).rejects.toThrow('Broadcast failed: nonce too low');
});

/** What the user is told of it. */
async function outcomeOf(payment: PendingTransaction): Promise<string> {
  try {
    await payment.commit();
    return 'sent';
  } catch (error) {
    return error instanceof AppException ? (error.toFailure()?.constructor.name ?? 'refused') : 'a fault';
  }
}

/** What the node refuses, as it would have gone on to others. */
async function refusedBytesOf(payment: PendingTransaction, node: EthereumNode): Promise<string> {
  let bytes = '';
  node.methods[send] = (params) => {
    bytes = String(params);
    throw new RpcError(-32000, 'txpool is full');
  };
  expect(await outcomeOf(payment)).toBe('refused');
  delete node.methods[send];
  return bytes;
}

test.each([
  ['unknown transaction type', 'refused'],
  ['nonce too low', 'OutdatedTransactionFailure'],
  ['internal error: nonce too low', 'OutdatedTransactionFailure'],
  ['already known', 'sent'],
  ['AlreadyKnown', 'sent'],
  ['known transaction: 0x12', 'sent'],
  ['request timed out', 'BroadcastUncertainFailure'],
  ['Internal JSON-RPC error.', 'BroadcastUncertainFailure'],
  ['upstream node unavailable', 'BroadcastUncertainFailure'],
])('a node that says "%s"', async (message, outcome) => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  node.methods[send] = () => {
    throw new RpcError(-32000, message);
  };
  expect(await outcomeOf(payment)).toBe(outcome);
  // Only what may be with the network is shown.
  const mayBeThere = outcome === 'sent' || outcome === 'BroadcastUncertainFailure';
  expect(await activityOf(wallet)).toHaveLength(mayBeThere ? 2 : 1);
});

test('what one machine refuses and another one has is sent, though a third hears of it later', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  node.methods[send] = (params) => {
    void chain.call(send, String(params));
    throw new RpcError(-32000, 'txpool is full');
  };
  node.methods.eth_getTransactionByHash = () => {
    delete node.methods.eth_getTransactionByHash;
    return null;
  };
  expect(await outcomeOf(payment)).toBe('sent');
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(payment.amount);
});

test.each([
  ['waits', 0],
  ['was mined', 1],
])('what all machines refuse and deny is not paid again when it %s all the same', async (_, blocks) => {
  const { chain, mine, node, walletAt, walletWith } = await startEthereumWorld();
  const sender = await walletWith({ wei: oneEther });
  const payment = await payEther(sender);
  const taken = await refusedBytesOf(payment, node);
  await sender.close();
  await chain.call(send, taken);
  await chain.mine(blocks);
  const first = walletAt();
  await first.open();
  const arrived = new ArrivedPaymentException(payment.id);
  await expect(payEther(first)).rejects.toEqual(arrived);
  expect(await activityOf(first)).toMatchObject([{ amount: -payment.amount, confirmations: blocks }, {}]);
  await first.close();
  const wallet = walletAt();
  await wallet.open();
  await wallet.startSync();
  await mine(wallet);
  await expect(payEther(wallet)).rejects.toEqual(arrived); // Nobody may have read it before.
  await (await payEther(wallet)).commit(); // People may want to pay twice.
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(2n * payment.amount);
});

test.each([
  ['the same bytes', true],
  ['another signature', false],
])('a refused payment that then leaves as %s stops nobody who pays the same again', async (_, isSame) => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const refused = await payEther(wallet);
  node.methods[send] = () => {
    throw new RpcError(-32000, 'txpool is full');
  };
  expect(await outcomeOf(refused)).toBe('refused');
  delete node.methods[send];
  const amount = refused.amount + (isSame ? 0n : 1n);
  await (await payEther(wallet, amount)).commit();
  await mine(wallet);
  await (await payEther(wallet)).commit();
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(amount + refused.amount);
});

test('a node that can not be asked for the payment before is not taken for one that has never seen it', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const first = await payEther(wallet);
  const dearer = { amount: 1n, asset: ether, destination: stranger, feeRate: 30 };
  const second = await wallet.buildRatePricedTransfer(dearer);
  await first.commit();
  let requests = 0;
  node.faults = {
    get [send]() {
      requests += 1;
      return requests === 1 ? { status: 403 } : {};
    },
  };
  await expect(second.commit()).rejects.toBeInstanceOf(NetworkException);
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(first.amount);
});

test('on a full disk nothing leaves, and people read why', async () => {
  const { files, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  const disk = vi.spyOn(files, 'writeText').mockRejectedValue(new Error('the disk is full'));
  const call = { to: usdt.contract ?? '', data: erc20ApproveCallData(7n, stranger) };
  for (const refused of [payment.commit(), wallet.sendContractCall(call)]) {
    await expect(refused).rejects.toMatchObject({ reason: 'unrecorded' });
  }
  expect(node.requests).not.toContain(send);
  disk.mockRestore();
  expect(await payment.commit()).toBe(payment.id);
});

test('what a single node says does not make a payment dear', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: 10n * oneEther });
  const gwei = 10n ** 9n;
  const names = (baseFee: bigint, priority: bigint) => {
    const [base, reward] = [baseFee, priority].map((value) => bigIntToHex(value * gwei));
    node.methods.eth_feeHistory = () => ({ baseFeePerGas: [base], reward: [[reward, reward, reward]] });
  };
  const order = { amount: 1n, asset: ether, destination: stranger };
  names(1n, 8_000n);
  expect((await wallet.createTransaction(order)).fee).toBe(21_000n * 101n * gwei);
  names(8_000n, 1n);
  const { normal: feeRate } = await wallet.estimateFeeRates();
  names(1n, 1n);
  expect((await wallet.buildRatePricedTransfer({ ...order, feeRate })).fee).toBe(21_000n * 101n * gwei);
});

test('a payment that became too cheap on the review page does not leave, or all later ones would wait for it', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  const call = { to: usdt.contract ?? '', data: erc20ApproveCallData(7n, stranger) };
  const page = { ...call, valueWei: 0n, spendsAsset: null, spendsAmount: null };
  const approval = await wallet.stageDappTransaction(page);
  node.methods.eth_feeHistory = () => ({ baseFeePerGas: [bigIntToHex(9n * 10n ** 9n)] });
  for (const tooCheap of [payment, approval]) {
    await expect(tooCheap.commit()).rejects.toThrow('The network fee went up while this send waited');
  }
  expect(node.requests).not.toContain(send);
  delete node.methods.eth_feeHistory;
  await payment.commit();
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(payment.amount);
});

test.each([
  [{ status: 503 }, BroadcastUncertainException],
  [{ status: 403 }, NetworkException],
])('a node that answers %j', async (fault, Refusal) => {
  const { node, walletWith } = await startEthereumWorld();
  const payment = await payEther(await walletWith({ wei: oneEther }));
  node.faults = { [send]: fault };
  const outcome = await payment.commit().catch((error) => error);
  expect(outcome.constructor).toBe(Refusal);
  expect(outcome.message).toContain(`the Ethereum node answered HTTP ${fault.status} — try again`);
});

test('what never left can be sent again, but not once the wallet is closed', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const [payment, late] = [await payEther(wallet), await payEther(wallet, 1n)];
  const goTo = (address: string) => wallet.connectToNode(new Node({ address, state: 'disconnected' }));
  await goTo('http://127.0.0.1:1'); // Where nobody listens.
  await expect(payment.commit()).rejects.toEqual(
    new NetworkException(
      'Broadcast failed: the Ethereum node could not be reached — check your connection or switch nodes in Settings',
    ),
  );
  await expect(payEther(wallet)).rejects.toBeInstanceOf(NetworkException);
  const call = { to: usdt.contract ?? '', data: erc20ApproveCallData(7n, stranger) };
  await expect(wallet.sendContractCall(call)).rejects.toBeInstanceOf(NetworkException);
  await goTo(node.url);
  expect(await payment.commit()).toBe(payment.id);
  await wallet.close();
  await expect(late.commit()).rejects.toEqual(
    new WalletClosedException('The Ethereum signing session is no longer active'),
  );
  expect(node.requests.filter((method) => method === send)).toHaveLength(1);
});

test('no payment is missing while the history lags behind', async () => {
  const { history, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const lag = { status: 404 };
  await activityOf(wallet);
  history.faults = { txlist: lag, tokentx: lag, txlistinternal: lag }; // It is served as it last was.
  const first = await payEther(wallet);
  await first.commit();
  await mine(wallet);
  const second = await payEther(wallet, 1n);
  await second.commit();
  const shown = [{ amount: -1n }, { amount: -first.amount }, { amount: oneEther }];
  expect(await activityOf(wallet)).toMatchObject(shown);
  history.faults = {};
  await mine(wallet);
  expect(await activityOf(wallet)).toMatchObject(shown);
});

test('what may have left goes first, and the next payment after it', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const lost = await payEther(wallet);
  await sendInDoubt(lost, node, { status: 503 });
  await expect(payEther(wallet, 1n)).rejects.toBeInstanceOf(PendingTransactionException);
  await mine(wallet);
  await (await payEther(wallet, 1n)).commit();
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(lost.amount + 1n);
});

test('what nobody has when the app opens a day later never leaves, and the next payment takes its number', async () => {
  const { chain, clock, mine, node, walletAt, walletWith } = await startEthereumWorld();
  const first = await walletWith({ wei: oneEther });
  const lost = await payEther(first);
  await sendInDoubt(lost, node, { status: 504 });
  await first.close();
  clock.advance(86_400_000);
  const wallet = walletAt();
  await wallet.open();
  await wallet.startSync();
  await wallet.syncNow();
  clock.advance(60_000);
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(0n);
  expect(await activityOf(wallet)).toMatchObject([{ purpose: 'failed' }, {}]);
  expect(await totalOf(wallet)).toBe(oneEther);

  const next = await payEther(wallet);
  await next.commit();
  await mine(wallet);
  expect(await chain.call('eth_getTransactionCount', await wallet.getAddress(), 'latest')).toBe('0x1');
  expect(await receivedOn(chain)).toBe(next.amount);
});

test('whoever orders an unclear payment again is told first that it arrived, also after a kill', async () => {
  const { chain, mine, node, walletAt, walletWith } = await startEthereumWorld();
  const first = await walletWith({ wei: oneEther });
  const payment = await payEther(first);
  await sendInDoubt(payment, node);
  await first.close();

  const wallet = walletAt();
  await wallet.open();
  const { amount, fee } = payment;
  expect(await activityOf(wallet)).toMatchObject([{ amount: -amount, fee, confirmations: 0 }, {}]);
  expect(await totalOf(wallet)).toBe(oneEther - amount - fee);
  await wallet.startSync();
  await chain.mine();
  node.faults = { eth_getTransactionReceipt: { status: 503 } }; // Its number is used, and nobody says by what.
  await expect(payEther(wallet)).rejects.toEqual(
    new RepeatedPaymentException(`${payment.id} may have arrived`),
  );
  node.faults = {};
  await expect(payEther(wallet)).rejects.toBeInstanceOf(ArrivedPaymentException);
  await (await payEther(wallet)).commit(); // People may want to pay twice.
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(2n * amount);
});

test('what the network has never had and now refuses does not keep anybody from paying', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const lost = await payEther(wallet);
  let cheap = '';
  node.methods[send] = (params) => {
    cheap = String(params);
    throw new RpcError(-32000, 'request timed out');
  };
  await expect(lost.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  node.methods[send] = (params) => {
    if (String(params) === cheap) {
      throw new RpcError(-32000, 'transaction underpriced');
    }
    void chain.call(send, String(params));
    return again.id;
  };
  const again = await wallet.buildRatePricedTransfer({
    amount: lost.amount,
    asset: ether,
    destination: stranger,
    feeRate: 30,
  });
  await again.commit();
  await mine(wallet);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -lost.amount, confirmations: 1 }, {}]);
  expect(await receivedOn(chain)).toBe(lost.amount);
});

test.each([
  ['was dropped', true],
  ['is kept', false],
])('a payment that %s because fees have risen makes room, once its sender knows', async (_, isDropped) => {
  const { chain, clock, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const mineDear = async () => {
    await chain.mine(1, 50n * 10n ** 9n);
    clock.advance(12_000);
    await wallet.syncNow();
  };
  const order = { amount: oneEther / 10n, asset: ether, destination: stranger, feeRate: 3 };
  const first = await wallet.buildRatePricedTransfer({ ...order, paysFor: 'swap 1' });
  await first.commit();
  if (isDropped) {
    await chain.call('anvil_dropAllTransactions');
  }
  await mineDear();
  await (await payEther(wallet)).discard(); // Screens build drafts to know a fee.
  const again = async () => (await payEther(wallet)).commit();
  const refusal = await again().catch((error) => error.toFailure().localizedMessage());
  expect(refusal).toContain('your payment of 0.1 ETH to 0x5aaeb605…1beaed');
  const txId = await again();
  for (let block = 0; block < 14; block += 1) {
    await mineDear();
    expect(await activityOf(wallet)).toMatchObject([{ amount: -first.amount }, { amount: oneEther }]);
  }
  expect(wallet.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId });
  expect(await receivedOn(chain)).toBe(first.amount);
});

test('whoever was told that a payment failed, and orders it again, reads first that it arrived after all', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const first = await payEther(wallet);
  await first.commit();
  const forgotten = await chain.call('eth_getRawTransactionByHash', first.id);
  await chain.call('anvil_dropTransaction', first.id); // By this node alone: others still have it.
  node.methods[send] = (params) => {
    if (String(params) === forgotten) {
      throw new RpcError(-32000, 'transaction underpriced');
    }
    void chain.call(send, String(params));
    return second.id;
  };
  const second = await payEther(wallet, 1n);
  await expect(second.commit()).rejects.toBeInstanceOf(ReplacedPaymentException);
  await second.commit();
  delete node.methods[send];
  expect(await activityOf(wallet)).toMatchObject([{ amount: -1n }, { purpose: 'failed' }, {}]);
  await chain.call('anvil_dropTransaction', second.id);
  await chain.call(send, forgotten);
  await mine(wallet);
  await expect(payEther(wallet)).rejects.toEqual(new ArrivedPaymentException(first.id));
  await chain.mine(13);
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(first.amount);
  expect(await activityOf(wallet)).toMatchObject([{ purpose: 'failed' }, { amount: -first.amount }, {}]);
});

test('a payment whose number another device has used ends, and one that the network forgot is sent again', async () => {
  const { chain, mine, ours, theirs, wallet } = await startRivals();
  await ours.commit();
  await chain.call('anvil_dropTransaction', ours.id);
  await theirs.commit();
  await mine(wallet);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -ours.amount, confirmations: 0 }, {}, {}]);
  await chain.mine(12);
  await mine(wallet);
  // Its sender was told that it was sent.
  expect(await activityOf(wallet)).toMatchObject([{ purpose: 'failed', fee: 0n }, { amount: -1n }, {}]);

  const forgotten = await payEther(wallet);
  await forgotten.commit();
  await chain.call('anvil_dropTransaction', forgotten.id);
  await mine(wallet);
  expect((await activityOf(wallet))[0]).toMatchObject({ amount: -forgotten.amount, confirmations: 0 });
});

test('whoever orders again when another device has just used the number does not read that it arrived', async () => {
  const { chain, clock, node, ours, theirs, wallet } = await startRivals();
  await wallet.pauseSync();
  await sendInDoubt(ours, node, { status: 503 });
  await theirs.commit();
  await chain.mine();
  clock.advance(3_600_000);
  expect((await payEther(wallet).catch((error) => error)).constructor).toBe(RepeatedPaymentException);
  await chain.mine(12);
  await (await payEther(wallet)).commit();
});

test('a refused payment that is mined while the next one is built is not made again', async () => {
  const { chain, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  const taken = await refusedBytesOf(payment, node);
  whileAsked(chain, async () => {
    await chain.call(send, taken);
    await chain.mine();
  });
  await expect(payEther(wallet)).rejects.toEqual(new ArrivedPaymentException(payment.id));
});

test('a payment whose number another device has used also ends at a node that knows only the present', async () => {
  const { chain, mine, node, ours, theirs, wallet } = await startRivals();
  await ours.commit();
  await chain.call('anvil_dropTransaction', ours.id);
  await theirs.commit();
  await chain.mine(13);
  node.methods.eth_getTransactionCount = (params) => {
    if (!String(params).endsWith('latest')) {
      throw new RpcError(-32000, 'missing trie node');
    }
    return '0x1';
  };
  await mine(wallet);
  expect(await activityOf(wallet)).toMatchObject([{ purpose: 'failed', fee: 0n }, { amount: -1n }, {}]);
});

test.each([
  ['arrives', undefined],
  ['arrives, also when its order ends meanwhile,', 20_000],
])('a payment whose fee another device has raised %s', async (_, lifeMs) => {
  const { chain, clock, history, mine, walletAt, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const twin = walletAt('/support/wallet_2');
  await twin.restore({ seed: await wallet.getRestoreInfo(), passphrase: '' });
  const order = { amount: oneEther, sweep: true, asset: ether, destination: stranger };
  const until = lifeMs && clock.now() + lifeMs;
  const ours = await wallet.buildRatePricedTransfer({ ...order, feeRate: 3, paysFor: 'swap 1', until });
  const theirs = await twin.buildRatePricedTransfer({ ...order, feeRate: 30 });
  await ours.commit();
  await chain.call('anvil_dropTransaction', ours.id);
  await theirs.commit();
  for (let look = 0; look < 3; look += 1) {
    clock.advance(60_000);
    await wallet.syncNow();
    expect(wallet.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId: ours.id });
  }
  history.faults = { txlist: { status: 404 } };
  await chain.mine(13);
  await mine(wallet);
  expect(wallet.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId: ours.id });
  history.faults = {};
  await mine(wallet);
  expect(wallet.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId: theirs.id });
  expect(await activityOf(wallet)).toMatchObject([{ amount: -theirs.amount, purpose: null }, {}]);
  expect(await totalOf(wallet)).toBe(await chain.balanceOf(await wallet.getAddress()));
});

test('a payment that arrives after it was given up is not made again while nodes and history lag', async () => {
  const { chain, clock, history, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const first = await payEther(wallet);
  let forgotten = '';
  node.methods[send] = (params) => {
    forgotten = String(params);
    return first.id;
  };
  node.faults = { [send]: { losesAnswer: true } };
  await expect(first.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  clock.advance(3_600_000);
  await wallet.syncNow();
  clock.advance(60_000);
  await wallet.syncNow();
  expect(await activityOf(wallet)).toMatchObject([{ purpose: 'failed' }, {}]);
  node.faults = {};
  await chain.call(send, forgotten);
  history.faults = { txlist: { status: 404 } };
  node.methods.eth_getTransactionReceipt = () => null;
  await mine(wallet);
  await expect(payEther(wallet)).rejects.toBeInstanceOf(RepeatedPaymentException);
  history.faults = {};
  await expect(payEther(wallet)).rejects.toEqual(new ArrivedPaymentException(first.id));
  expect(await receivedOn(chain)).toBe(first.amount);
});

test('a node that has lost its receipts is not believed that a payment never arrived', async () => {
  const { chain, history, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  await sendInDoubt(payment, node);
  node.methods.eth_getTransactionReceipt = () => null;
  node.methods.eth_getTransactionByHash = () => null;
  history.faults = { txlist: { status: 404 } }; // Before it is mined: a pass can look at any time.
  for (let gift = 0; gift < 11; gift += 1) {
    await chain.pay(await wallet.getAddress(), 1n); // They push it off the history's first page.
  }
  await chain.mine(13);
  await mine(wallet);
  await expect(payEther(wallet)).rejects.toEqual(
    new RepeatedPaymentException(`${payment.id} may have arrived`),
  );
  history.faults = {};
  await expect(payEther(wallet)).rejects.toEqual(new ArrivedPaymentException(payment.id));
  expect(await receivedOn(chain)).toBe(payment.amount);
});

test('what has landed stays so while nobody can tell any more', async () => {
  const { chain, history, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  await payment.commit();
  await mine(wallet);
  const left = await totalOf(wallet);
  node.methods.eth_getTransactionReceipt = () => null;
  history.faults = { txlist: { status: 404 } };
  await chain.mine(13);
  await mine(wallet);
  expect(await totalOf(wallet)).toBe(left);
});

test('whoever comes back after days, when nobody can tell for a moment, does not pay twice', async () => {
  const { chain, clock, history, node, walletAt, walletWith } = await startEthereumWorld();
  const killed = await walletWith({ wei: oneEther });
  const payment = await payEther(killed);
  node.faults = { [send]: { losesAnswer: true } };
  await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  await killed.close();
  await chain.mine(13);
  clock.advance(2 * 86_400_000);
  node.faults = {};
  node.methods.eth_getTransactionReceipt = () => null; // Nodes keep receipts for a day or so.
  node.methods.eth_getTransactionByHash = () => null;
  history.faults = { txlist: { status: 404 } };
  const wallet = walletAt();
  await wallet.open();
  await wallet.startSync();
  await wallet.syncNow();
  history.faults = {};
  await wallet.syncNow();
  await expect(payEther(wallet)).rejects.toEqual(new ArrivedPaymentException(payment.id));
  expect(await receivedOn(chain)).toBe(payment.amount);
});

test('a payment that nobody can tell about keeps nobody from paying for ever', async () => {
  const { chain, clock, history, mine, node, ours, theirs, wallet } = await startRivals();
  await theirs.commit(); // Before ours, which the wallet sends again by itself.
  await sendInDoubt(ours, node, { status: 503 });
  await mine(wallet); // It sees that another one has its number.
  await chain.mine(13);
  history.faults = { txlist: { status: 404 } };
  clock.advance(6 * 86_400_000);
  await expect(payEther(wallet)).rejects.toBeInstanceOf(RepeatedPaymentException);
  clock.advance(86_400_000);
  await (await payEther(wallet)).commit();
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(ours.amount + 1n);
});

test('a payment whose block is undone is under way again, and arrives', async () => {
  const { chain, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  const before = await chain.call('evm_snapshot');
  await payment.commit();
  await mine(wallet);
  await chain.call('evm_revert', before);
  expect(await receivedOn(chain)).toBe(0n);
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(oneEther - payment.amount - payment.fee);
  await mine(wallet);
  expect(await receivedOn(chain)).toBe(payment.amount);
});

test('a payment whose block is undone stays in sight, also when the history knew it already', async () => {
  const { chain, clock, history, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const question = { address: await wallet.getAddress(), action: 'txlist', page: '1', offset: '10' };
  const earlier = await chain.indexer.answer(new URLSearchParams(question));
  const payment = await payEther(wallet);
  const before = await chain.call('evm_snapshot');
  await payment.commit();
  await mine(wallet);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -payment.amount, confirmations: 1 }, {}]);
  await chain.call('evm_revert', before);
  await wallet.syncNow();
  expect(await activityOf(wallet)).toHaveLength(2); // The indexer hasn't heard of it.
  history.faults = { txlist: { status: 200, body: writeJson(earlier) } };
  clock.advance(3_000);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -payment.amount, confirmations: 0 }, {}]);
});

test('a payment that fails on the chain is no longer under way, and costs its fee', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther, dollars: 5n * dollar });
  const order = { amount: dollar, asset: usdt, destination: stranger, feeRate: 3, paysFor: 'swap 1' };
  const payment = await wallet.buildRatePricedTransfer(order);
  await chain.refuse(usdt.contract ?? '', 'frozen');
  await chain.mine();
  await payment.commit();
  expect(await activityOf(wallet)).toMatchObject([{ amount: -dollar, purpose: null }, {}, {}]);
  expect(await totalOf(wallet, usdt)).toBe(4n * dollar);
  await mine(wallet);
  const failure = { amount: -0n, assetId: ether.id, purpose: 'failed' };
  expect(await activityOf(wallet)).toMatchObject([failure, {}, {}]);
  expect(await totalOf(wallet, usdt)).toBe(5n * dollar);
  await expect(wallet.waitForReceipt(payment.id)).resolves.toEqual({ isSuccess: false });
  node.blocksBehind = 1; // It hasn't heard of that block yet.
  await wallet.syncNow();
  expect(wallet.whatBecameOf('swap 1')).toMatchObject({ kind: 'unsent' });
});

/** Its deposit has failed in a block. `before`: the chain without that. */
async function startWithFailedDeposit() {
  const world = await startEthereumWorld();
  const { chain, mine, walletWith } = world;
  const wallet = await walletWith({ wei: oneEther, dollars: 5n * dollar });
  const order = { amount: dollar, asset: usdt, destination: stranger, feeRate: 3, paysFor: 'swap 1' };
  const payment = await wallet.buildRatePricedTransfer(order);
  const before = await chain.call('evm_snapshot');
  await chain.refuse(usdt.contract ?? '', 'frozen');
  await chain.mine();
  await payment.commit();
  await mine(wallet);
  return { ...world, before, order, payment, wallet };
}

test('a payment that failed in a block which is undone is under way again, and is not paid twice', async () => {
  const { before, chain, mine, order, payment, wallet } = await startWithFailedDeposit();
  expect(await activityOf(wallet)).toMatchObject([{ purpose: 'failed' }, {}, {}]); // The history has it, too.
  expect(wallet.whatBecameOf('swap 1')).toEqual({ kind: 'unsent', txId: '', hasFailedOnChain: true });
  await chain.call('evm_revert', before);
  await chain.mine(5); // The chain that has won is the longer one.
  await wallet.syncNow();
  expect(wallet.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId: payment.id });
  await expect(wallet.buildRatePricedTransfer(order)).rejects.toEqual(
    new ArrivedPaymentException(payment.id),
  );
  await mine(wallet);
  expect(await totalOf(wallet, usdt)).toBe(4n * dollar);
});

test('who reviews the same again while a failed payment comes back does not pay twice', async () => {
  const { before, chain, mine, node, order, wallet } = await startWithFailedDeposit();
  await chain.refuse(usdt.contract ?? '', '');
  await chain.mine();
  const again = await wallet.buildRatePricedTransfer(order);
  await chain.call('evm_revert', before);
  await chain.mine(6);
  node.faults = { eth_sendRawTransaction: { losesAnswer: true } };
  await wallet.syncNow();
  node.faults = {};
  await expect(again.commit()).rejects.toThrow(RepeatedPaymentException);
  await mine(wallet);
  expect(await totalOf(wallet, usdt)).toBe(4n * dollar);
});

test('a payment that can not work is refused before it is signed', async () => {
  const { chain, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther, dollars: 5n * dollar });
  const pay = (order: Partial<Parameters<EvmWallet['buildRatePricedTransfer']>[0]>) =>
    wallet.buildRatePricedTransfer({
      amount: dollar,
      asset: usdt,
      destination: stranger,
      feeRate: 3,
      ...order,
    });
  const poor = await walletWith({ dollars: dollar }, '/support/wallet_2');

  await expect(pay({ destination: stranger.replace('A', 'a') })).rejects.toThrow('checksum mismatch');
  const token = usdt.contract ?? '';
  const digits = token.slice(2);
  for (const destination of [token, ` 0x${digits.toLowerCase()}`, `0x${digits.toUpperCase()}`]) {
    await expect(pay({ destination })).rejects.toMatchObject({ reason: 'mintAddress' });
  }
  await expect(pay({ amount: 6n * dollar })).rejects.toEqual(
    new InsufficientFundsException('Insufficient USDT balance for this send'),
  );
  await expect(pay({ amount: 0n })).rejects.toThrow('Insufficient USDT balance for this send');
  await expect(pay({ asset: ether, amount: oneEther })).rejects.toBeInstanceOf(InsufficientFundsException);
  await expect(
    poor.buildRatePricedTransfer({ amount: dollar, asset: usdt, destination: stranger, feeRate: 3 }),
  ).rejects.toEqual(
    new NativeFeeShortfallException('Not enough ETH to cover the network fee for this token send', ether),
  );
  await chain.refuse(usdt.contract ?? '', 'frozen');
  await chain.mine();
  const refusal = await pay({}).catch((error) => error);
  expect(refusal).toBeInstanceOf(TransferRejectedException);
  expect(refusal.message).toMatch(/^The destination contract rejected the transfer: .*frozen/);
});
