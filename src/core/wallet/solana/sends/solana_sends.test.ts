import { setTimeout as wait } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import { solanaValidators } from '#/config/solana_validators';
import { RpcError } from '../../../../../practice/servers/json_rpc';
import type { SolanaChain } from '../../../../../practice/solana/solana_chain';
import type { SolanaNode } from '../../../../../practice/solana/solana_node';
import { unusedSolanaAddress } from '../../../address/codecs/unused_solana_address';
import { Asset } from '../../../assets/asset';
import { NetworkException } from '../../../error/exceptions';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  OutdatedTransactionException,
} from '../../../error/transaction_errors';
import { SolanaPaySendOptions } from '../../chain_send_options';
import { SyncedSyncStatus } from '../../sync_status';
import { activityOf, totalOf } from '../../testing/token_wallet_parts';
import { oneSol, sol, startSolanaWorld, usdc } from '../testing/solana_world';
import { tokenAccountWith } from '../testing/token_account_with';

const patience = { timeout: 10_000, interval: 50 };

test('a payment request is paid so that its receiver finds it', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const [destination, reference] = [unusedSolanaAddress(), unusedSolanaAddress()];
  const payment = await wallet.buildRatePricedTransfer({
    asset: sol,
    amount: 5_000_000n,
    destination: ` ${destination} `,
    options: new SolanaPaySendOptions([reference], 'Tea for two'),
  });
  expect(payment.sendTerms.memo).toBe('Tea for two');
  const signature = await payment.commit();
  expect(await payment.commit()).toBe(signature);
  expect(node.requests.filter((method) => method === 'sendTransaction')).toHaveLength(1);
  const landed = chain.landed(signature);
  expect(landed?.addresses).toContain(reference);
  expect(landed?.logs.join()).toContain('Tea for two');
});

test('all of it can be sent, and the fee that was shown is the fee that was paid', async () => {
  const { chain, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const destination = unusedSolanaAddress();
  const payment = await wallet.buildRatePricedTransfer({ asset: sol, amount: 0n, destination, sweep: true });
  expect(payment.amount + payment.fee).toBe(oneSol);
  const signature = await payment.commit();
  expect(chain.landed(signature)?.fee).toBe(payment.fee);
  await vi.waitFor(async () => expect(await totalOf(wallet)).toBe(0n), patience);
});

test('what the network would refuse is refused before it is signed', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol, dollars: 5_000_000n });
  const own = await wallet.getAddress();
  const stranger = unusedSolanaAddress();
  const minimum = chain.rentFor(0);
  const pay = (amount: bigint, destination = stranger, asset: Asset = sol) =>
    wallet.buildRatePricedTransfer({ asset, amount, destination });
  await expect(pay(minimum - 1n)).rejects.toMatchObject({ side: 'recipient', amount: minimum });
  await expect(pay(oneSol - 100_000n)).rejects.toMatchObject({ side: 'sender', amount: minimum });
  await expect(pay(2n * oneSol)).rejects.toThrow('Not enough SOL for this amount plus the network fee');
  await expect(pay(1n, own)).resolves.toBeDefined();
  const mint = usdc.contract ?? '';
  await expect(pay(oneSol / 2n, mint)).rejects.toMatchObject({ reason: 'mintAddress' });
  await expect(pay(1n, mint, usdc)).rejects.toMatchObject({ reason: 'mintAddress' });
  await expect(pay(5_000_001n, stranger, usdc)).rejects.toThrow('Not enough USDC for this amount');
  await expect(pay(1n, stranger, usdc.copyWith({ decimals: 9 }))).rejects.toThrow(
    'USDC has 6 decimals on chain, not 9',
  );
  await expect(pay(1n, 'nobody')).rejects.toThrow('Not a Solana address');
  const requestOf = (references: string[], memo: string) =>
    wallet.buildRatePricedTransfer({
      asset: sol,
      amount: oneSol / 2n,
      destination: stranger,
      options: new SolanaPaySendOptions(references, memo),
    });
  await expect(requestOf(Array(9).fill(stranger), '')).rejects.toThrow('unusable references');
  await expect(requestOf([`${stranger} `], '')).rejects.toThrow('unusable references');
  await expect(requestOf([], 'é'.repeat(129))).rejects.toThrow('memo is too long');
  await expect(requestOf([], 'é'.repeat(128))).resolves.toBeDefined();
  expect(node.requests).not.toContain('sendTransaction');
});

test('a token that takes a fee takes it of each account that pays, and the review says what arrives', async () => {
  const world = await startSolanaWorld();
  const { chain, settings } = world;
  const contract = unusedSolanaAddress();
  const fee = { epoch: 0n, maximumFee: 1_000n, transferFeeBasisPoints: 100 };
  const authorities = {
    transferFeeConfigAuthority: chain.stranger.address,
    withdrawWithheldAuthority: chain.stranger.address,
  };
  const rates = { withheldAmount: 0n, olderTransferFee: fee, newerTransferFee: fee };
  const extensions = [{ __kind: 'TransferFeeConfig', ...authorities, ...rates } as const];
  chain.addToken(contract, { decimals: 2, extensions });
  const token = new Asset({ ...usdc, id: `solana:${contract}`, ticker: 'TAX', decimals: 2, contract });
  settings.tokens = [usdc, token];
  const wallet = await world.walletWith({ lamports: oneSol });
  const payee = await world.walletWith({}, '/support/wallet_2');
  const owner = await wallet.getAddress();
  await chain.mint(contract, owner, 150n);
  chain.setAccount(tokenAccountWith({ mint: contract, owner, amount: 1_000n, takesFee: true }));
  await wallet.syncNow();
  expect(await totalOf(wallet, token)).toBe(1_150n);
  const order = { asset: token, amount: 1_050n, destination: await payee.getAddress() };
  const payment = await wallet.buildRatePricedTransfer(order);
  // 2 of 150 and 9 of 900.
  expect(payment.sendTerms.recipientGets).toBe(1_039n);
  await payment.commit();
  await vi.waitFor(async () => expect(await totalOf(payee, token)).toBe(1_039n), patience);
  await expect(wallet.buildRatePricedTransfer({ ...order, amount: 101n })).rejects.toThrow(
    'Not enough TAX for this amount',
  );
});

test.each([
  ['the connection breaks', { losesAnswer: true }],
  ['a gateway gives up', { status: 504, body: '{"error":{"code":-32603,"message":"upstream"}}' }],
  ['a gateway gives up politely', { status: 200, body: '{"error":{"code":-32000,"message":"timed out"}}' }],
])('when %s after the payment left, it is followed and never paid twice', async (_case, fault) => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const destination = unusedSolanaAddress();
  node.faults = { sendTransaction: fault };
  const payment = await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol / 4n, destination });
  const sent = payment.commit();
  setTimeout(() => {
    node.faults = {};
  }, 1_000);
  const signature = await sent;
  expect(chain.landed(signature)?.error).toBeNull();
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(oneSol - oneSol / 4n - payment.fee);
});

test('a payment that expires on its way is signed anew', async () => {
  const { chain, clock, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const destination = unusedSolanaAddress();
  node.dropsTransactions = true;
  const payment = await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol / 4n, destination });
  const sent = payment.commit();
  await vi.waitUntil(() => node.requests.includes('sendTransaction'), patience);
  expect(await totalOf(wallet)).toBe(oneSol - oneSol / 4n - payment.fee);
  chain.mine(200);
  clock.advance(60_000);
  await vi.waitUntil(
    () => node.requests.filter((method) => method === 'getLatestBlockhash').length === 2,
    patience,
  );
  node.dropsTransactions = false;
  expect(chain.landed(await sent)?.error).toBeNull();
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(oneSol - oneSol / 4n - payment.fee);
});

test('a payment that expired while the device slept for a day is not signed anew', async () => {
  const { chain, clock, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const order = { asset: sol, amount: oneSol / 4n, destination: unusedSolanaAddress() };
  node.dropsTransactions = true;
  const sent = (await wallet.buildRatePricedTransfer(order)).commit().catch((error) => error);
  await vi.waitUntil(() => node.requests.includes('sendTransaction'), patience);
  node.dropsTransactions = false;
  chain.mine(200);
  clock.advance(86_400_000);
  expect(await sent).toBeInstanceOf(OutdatedTransactionException);
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(oneSol);
});

test('a payment that its node denies, though it has passed it on, is paid once', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const destination = unusedSolanaAddress();
  const { sendTransaction } = node.methods;
  node.methods.sendTransaction = (params) => {
    sendTransaction?.(params);
    throw new RpcError(-32002, 'Not enough SOL', { err: 'InsufficientFundsForFee' });
  };
  await (await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol, destination })).commit();
  expect(paymentsTo(chain, destination)).toHaveLength(1);
});

test.each([
  ['counts blocks that are not there', { ahead: 300, mined: 0, seen: 400 }],
  ['has a machine that is far behind', { ahead: 0, mined: 200, seen: 100 }],
  ['denies what it has seen, and a service knows better', { ahead: 0, mined: 200, seen: 9_000 }],
])('no payment is signed anew because a node %s', async (_case, { ahead, mined, seen }) => {
  const { chain, clock, heliusUrl, node, walletWith } = await startSolanaWorld();
  const proxyRpcUrl = seen > 1_000 ? heliusUrl : '';
  const wallet = await walletWith({ lamports: 4n * oneSol }, '/support/wallet_1', { proxyRpcUrl });
  const destination = unusedSolanaAddress();
  const { getEpochInfo, getSignatureStatuses } = node.methods;
  node.methods.getEpochInfo = (params) => {
    const info = getEpochInfo?.(params) as { absoluteSlot: number; blockHeight: number };
    return { ...info, absoluteSlot: info.absoluteSlot + ahead, blockHeight: info.blockHeight + ahead };
  };
  const { slot } = chain;
  node.methods.getSignatureStatuses = () => ({ context: { slot: slot + seen }, value: [null] });
  const payment = await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol, destination });
  const sent = payment.commit();
  await vi.waitFor(() => expect(paymentsTo(chain, destination)).toHaveLength(1), patience);
  chain.mine(mined);
  clock.advance(mined > 0 ? 60_000 : 0);
  await wait(1_000);
  Object.assign(node.methods, { getEpochInfo, getSignatureStatuses });
  await sent;
  expect(paymentsTo(chain, destination)).toHaveLength(1);
});

test('a clock that jumps ends no payment that can still arrive', async () => {
  const { chain, clock, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const destination = unusedSolanaAddress();
  const { sendTransaction } = node.methods;
  const held: unknown[] = [];
  node.methods.sendTransaction = (params) => {
    if (held.length > 0) {
      throw new RpcError(-32601, 'Method not found');
    }
    held.push(params);
  };
  const payment = await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol, destination });
  const sent = payment.commit();
  await vi.waitUntil(() => held.length > 0, patience);
  clock.setWall(clock.now() + 25 * 60 * 60_000);
  await wait(3_000);
  Object.assign(node.methods, { sendTransaction });
  sendTransaction?.(held[0]);
  await sent;
  expect(paymentsTo(chain, destination)).toHaveLength(1);
});

test('two equal payments are two, also when the node gives out one blockhash for both', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const order = { asset: sol, amount: oneSol, destination: unusedSolanaAddress() };
  const { getLatestBlockhash } = node.methods;
  const old = getLatestBlockhash?.([]);
  node.methods.getLatestBlockhash = () => old;
  await (await wallet.buildRatePricedTransfer(order)).commit();
  setTimeout(() => Object.assign(node.methods, { getLatestBlockhash }), 1_000);
  await (await wallet.buildRatePricedTransfer(order)).commit();
  expect(paymentsTo(chain, order.destination)).toHaveLength(2);
});

/** As nodes that keep only the latest outcomes. */
function forgetHistory({ methods }: SolanaNode): void {
  const { getSignatureStatuses } = methods;
  methods.getSignatureStatuses = (params) => {
    if (JSON.stringify(params).includes('searchTransactionHistory')) {
      throw new RpcError(-32011, 'Transaction history is not available from this node');
    }
    return getSignatureStatuses?.(params);
  };
}

/** A payment has landed, but its sender was left in doubt, closed the wallet, and comes back after so long. */
async function startAfterDoubt(awayMs: number) {
  const world = await startSolanaWorld();
  const { chain, clock, node, walletWith } = world;
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const order = { asset: sol, amount: oneSol, destination: unusedSolanaAddress() };
  const payment = await wallet.buildRatePricedTransfer(order);
  node.faults = { getSignatureStatuses: { status: 503 } };
  const lost = expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);
  await vi.waitFor(() => expect(paymentsTo(chain, order.destination)).toHaveLength(1), patience);
  await wallet.close();
  await lost;
  node.faults = {};
  chain.mine(400);
  clock.advance(awayMs);
  return { ...world, order };
}

test('what landed long before a restart is known, also at a node without a history', async () => {
  const { heliusUrl, node, order, walletAt } = await startAfterDoubt(180_000);
  forgetHistory(node);
  const alone = walletAt();
  await alone.open();
  // Nobody can tell, for a day.
  await expect(alone.buildRatePricedTransfer(order)).rejects.toThrow('may still arrive');
  await alone.startSync();
  await alone.syncNow();
  expect(alone.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus); // It keeps no pass from its end.
  await alone.close();
  const again = walletAt('/support/wallet_1', { proxyRpcUrl: heliusUrl });
  await again.open();
  await expect(again.buildRatePricedTransfer(order)).rejects.toThrow(ArrivedPaymentException);
});

test('whoever comes back after days, when the history gives no answer for a moment, does not pay twice', async () => {
  const { chain, node, order, walletAt } = await startAfterDoubt(2 * 86_400_000);
  const busy = '{"error":{"code":429,"message":"Too many requests"}}';
  const { getSignatureStatuses } = node.methods;
  // What the node remembers without its history.
  node.methods.getSignatureStatuses = () => ({ context: { slot: chain.slot }, value: [null] });
  let questions = 0;
  node.faults = {
    get getSignatureStatuses() {
      questions += 1;
      return questions > 2 ? { status: 429, body: busy } : {};
    },
  };
  const again = walletAt();
  await again.open();
  await expect(again.buildRatePricedTransfer(order)).rejects.toThrow('may still arrive');
  node.faults = {};
  Object.assign(node.methods, { getSignatureStatuses });
  await expect(again.buildRatePricedTransfer(order)).rejects.toThrow(ArrivedPaymentException);
});

test('a payment that nobody can tell about keeps nobody from paying for ever', async () => {
  const { chain, clock, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const order = { asset: sol, amount: oneSol, destination: unusedSolanaAddress() };
  node.dropsTransactions = true;
  const lost = expect((await wallet.buildRatePricedTransfer(order)).commit()).rejects.toThrow();
  await vi.waitUntil(() => node.requests.includes('sendTransaction'), patience);
  await wallet.close();
  await lost;
  chain.mine(400);
  clock.advance(25 * 60 * 60_000);
  node.dropsTransactions = false;
  forgetHistory(node);
  const again = walletAt();
  await again.open();
  await (await again.buildRatePricedTransfer(order)).commit();
  expect(paymentsTo(chain, order.destination)).toHaveLength(1);
});

test('a payment that has landed is not told as failed by a node that has forgotten it', async () => {
  const { chain, clock, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const order = { asset: sol, amount: oneSol, destination: unusedSolanaAddress() };
  await activityOf(wallet);
  await (await wallet.buildRatePricedTransfer(order)).commit();
  await wallet.close();
  chain.mine(400);
  clock.advance(180_000);
  node.methods.getSignatureStatuses = () => ({ context: { slot: chain.slot }, value: [null] });
  node.methods.getSignaturesForAddress = () => {
    throw new RpcError(-32011, 'Transaction history is not available from this node');
  };
  const again = walletAt();
  await again.open();
  await again.startSync();
  await again.syncNow();
  expect(await activityOf(again)).toMatchObject([{ amount: -oneSol, purpose: null }, {}]);
});

test('the balance lacks a payment that has landed, also when the connection is lost just then', async () => {
  const { node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const order = { asset: sol, amount: oneSol / 4n, destination: unusedSolanaAddress() };
  const payment = await wallet.buildRatePricedTransfer(order);
  const { getAccountInfo } = node.methods;
  node.methods.getAccountInfo = () => {
    throw new RpcError(-32005, 'Node is behind');
  };
  await payment.commit();
  const left = oneSol - payment.amount - payment.fee;
  expect(await totalOf(wallet)).toBe(left);
  await wallet.close();
  const again = walletAt();
  await again.open();
  expect(await totalOf(again)).toBe(left);
  Object.assign(node.methods, { getAccountInfo });
  await again.startSync();
  await again.syncNow();
  expect(await totalOf(again)).toBe(left);
});

test('a payment whose wallet is closed on its way is settled by the next opening', async () => {
  const { chain, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  node.dropsTransactions = true;
  const destination = unusedSolanaAddress();
  const payment = await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol / 4n, destination });
  const sent = payment.commit();
  const uncertain = expect(sent).rejects.toThrow(BroadcastUncertainException);
  await vi.waitUntil(() => node.requests.includes('sendTransaction'), patience);
  await wallet.close();
  await uncertain;
  await expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);

  const again = walletAt();
  await again.open();
  expect(await totalOf(again)).toBe(oneSol - oneSol / 4n - payment.fee);
  expect(await activityOf(again)).toMatchObject([{ amount: -oneSol / 4n, confirmations: 0 }, {}]);
  node.dropsTransactions = false;
  await again.startSync();
  await again.syncNow();
  await wait(500);
  await again.syncNow();
  expect(paymentsTo(chain, destination)).toHaveLength(1);
  expect(await activityOf(again)).toMatchObject([{ amount: -oneSol / 4n, confirmations: 1 }, {}]);
});

test('a refusal that finds the wallet closed settles nothing: the next opening sends what is written down', async () => {
  const { chain, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const destination = unusedSolanaAddress();
  const payment = await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol / 4n, destination });
  const { sendTransaction } = node.methods;
  node.methods.sendTransaction = () => {
    void wallet.close();
    throw new RpcError(-32002, 'Blockhash not found', { err: 'BlockhashNotFound' });
  };
  await expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);
  Object.assign(node.methods, { sendTransaction });

  const again = walletAt();
  await again.open();
  await again.startSync();
  await vi.waitFor(() => expect(paymentsTo(chain, destination)).toHaveLength(1), patience);
});

test('a payment that can not be written down does not leave', async () => {
  const { files, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const payment = await wallet.buildRatePricedTransfer({
    asset: sol,
    amount: oneSol / 4n,
    destination: unusedSolanaAddress(),
  });
  const disk = vi.spyOn(files, 'writeText').mockRejectedValue(new Error('the disk is full'));
  await expect(payment.commit()).rejects.toMatchObject({ reason: 'unrecorded' });
  expect(node.requests).not.toContain('sendTransaction');
  expect(await totalOf(wallet)).toBe(oneSol);
  disk.mockRestore();
  await payment.commit();
});

test.each([
  ['answers nothing', null],
  ['is down behind its gateway', { status: 502, body: '{"error":{"code":-32603,"message":"upstream"}}' }],
  ['has enough of its users', { status: 429, body: '{"error":{"code":429,"message":"Too many requests"}}' }],
])('a node that %s is no connection, and nothing has left', async (_case, fault) => {
  const { node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const order = { asset: sol, amount: oneSol, destination: unusedSolanaAddress() };
  const stakeOrder = { amount: oneSol, max: false, vote: solanaValidators[0]?.vote ?? '' };
  const built = [await wallet.buildRatePricedTransfer(order), await wallet.buildStake(stakeOrder)];
  if (fault) {
    // Only then: the payment is signed, and about to leave.
    node.faults = { simulateTransaction: fault };
  } else {
    await node.stop();
  }
  for (const pending of built) {
    await expect(pending.commit()).rejects.toThrow(NetworkException);
  }
  await expect(wallet.buildRatePricedTransfer(order)).rejects.toThrow(NetworkException);
  await expect(wallet.buildStake(stakeOrder)).rejects.toThrow(NetworkException);
  expect(await totalOf(wallet)).toBe(4n * oneSol);
  expect(node.requests).not.toContain('sendTransaction');
});

function paymentsTo(chain: SolanaChain, address: string) {
  return chain.transactionsAt(chain.slot).filter(({ addresses }) => addresses.some((one) => one === address));
}
