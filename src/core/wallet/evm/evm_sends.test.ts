import { expect, test } from 'vitest';
import { RpcError } from '../../../../e2e/servers/json_rpc';
import { WalletClosedException } from '../../error/exceptions';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  PendingTransactionException,
  TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import { Node } from '../node';
import { activityOf } from '../testing/token_wallet_parts';
import type { EvmWallet } from './evm_wallet';
import { ether, oneEther, startEthereumWorld, usdt } from './testing/ethereum_world';

const stranger = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const dollar = 1_000_000n;
const send = 'eth_sendRawTransaction';

const payEther = (wallet: EvmWallet, amount = oneEther / 10n) =>
  wallet.buildRatePricedTransfer({ amount, asset: ether, destination: stranger, feeRate: 3 });

test('a payment whose answer is lost counts as under way, and is never made twice', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  const balanceOfStranger = async () =>
    BigInt(String(await chain.call('eth_getBalance', stranger, 'latest')));

  node.faults = { [send]: { losesAnswer: true } };
  const doubt = await payment.commit().catch((error) => error);
  expect(doubt).toBeInstanceOf(BroadcastUncertainException);
  expect(doubt.message).toContain(`No answer to the Ethereum send ${payment.id}: `);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -payment.amount, confirmations: 0 }, {}]);
  await expect(payEther(wallet)).rejects.toBeInstanceOf(PendingTransactionException);

  node.faults = {};
  expect(await payment.commit()).toBe(payment.id);
  await mine(wallet);
  expect(await payment.commit()).toBe(payment.id);
  expect(await balanceOfStranger()).toBe(payment.amount);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -payment.amount, confirmations: 1 }, {}]);
});

test('two taps send once', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const payment = await payEther(await walletWith({ wei: oneEther }));
  expect(await Promise.all([payment.commit(), payment.commit()])).toEqual([payment.id, payment.id]);
  expect(node.requests.filter((method) => method === send)).toHaveLength(1);
});

test('of two payments that leave at once, the one that offers more does not take the place of the first', async () => {
  const { node, walletWith } = await startEthereumWorld();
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
  expect(node.requests.filter((method) => method === send)).toHaveLength(1);
});

test('a payment that was built before another one left does not take its place', async () => {
  const { node, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const [first, second] = [await payEther(wallet), await payEther(wallet, 1n)];
  await first.commit();
  await expect(second.commit()).rejects.toBeInstanceOf(PendingTransactionException);
  expect(node.requests.filter((method) => method === send)).toHaveLength(1);
  await mine(wallet);
  await expect(second.commit()).rejects.toThrow('Broadcast failed: nonce too low');
});

test.each([
  ['unknown transaction type', TransactionException],
  ['nonce too low', TransactionException],
  ['already known', null],
  ['AlreadyKnown', null],
  ['known transaction: 0x12', null],
  ['request timed out', BroadcastUncertainException],
])('a node that says "%s"', async (message, Refusal) => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const payment = await payEther(wallet);
  node.methods[send] = () => {
    throw new RpcError(-32000, message);
  };
  const outcome = await payment.commit().catch((error) => error);
  expect(Refusal ? outcome.constructor : outcome).toBe(Refusal ?? payment.id);
  // Only what may be with the network is shown.
  expect(await activityOf(wallet)).toHaveLength(Refusal === TransactionException ? 1 : 2);
});

test.each([
  [{ status: 503 }, BroadcastUncertainException],
  [{ status: 403 }, TransactionException],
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
    new TransactionException(
      'Broadcast failed: the Ethereum node could not be reached — check your connection or switch nodes in Settings',
    ),
  );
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

test('a payment that never arrived goes from the activity with the one that takes its place', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const lost = await payEther(wallet);
  node.faults = { [send]: { status: 503 } };
  await expect(lost.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  node.faults = {};
  await (await payEther(wallet, 1n)).commit();
  expect(await activityOf(wallet)).toMatchObject([{ amount: -1n }, { amount: oneEther }]);
});

test('a payment that fails on the chain is no longer under way', async () => {
  const { chain, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther, dollars: 5n * dollar });
  const payment = await wallet.buildRatePricedTransfer({
    amount: dollar,
    asset: usdt,
    destination: stranger,
    feeRate: 3,
  });
  await chain.refuse(usdt.contract ?? '', 'frozen');
  await chain.mine();
  await payment.commit();
  expect(await activityOf(wallet)).toHaveLength(3);
  await mine(wallet);
  expect(await activityOf(wallet)).toHaveLength(2);
  await expect(wallet.waitForReceipt(payment.id)).resolves.toEqual({ isSuccess: false });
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
