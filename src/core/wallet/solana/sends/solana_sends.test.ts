import { setTimeout as wait } from 'node:timers/promises';
import { type Address, type EncodedAccount, lamports } from '@solana/kit';
import { AccountState, getTokenEncoder } from '@solana-program/token-2022';
import { expect, test, vi } from 'vitest';
import { RpcError } from '../../../../../e2e/servers/json_rpc';
import type { SolanaChain } from '../../../../../e2e/servers/solana/solana_chain';
import { Asset } from '../../../assets/asset';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  TransactionException,
} from '../../../error/transaction_errors';
import { SolanaPaySendOptions } from '../../chain_send_options';
import { activityOf, totalOf } from '../../testing/token_wallet_parts';
import { unusedSolanaAddress } from '../keys/unused_solana_address';
import { token2022Program } from '../solana_programs';
import { oneSol, sol, startSolanaWorld, usdc } from '../testing/solana_world';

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
  chain.setAccount(tokenAccountWith({ mint: contract, owner, amount: 1_000n }));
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

test('a payment is paid once, whatever a node that lags or lies says of it', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const destination = unusedSolanaAddress();
  const pay = async () =>
    (await wallet.buildRatePricedTransfer({ asset: sol, amount: oneSol, destination })).commit();
  const { getBlockHeight, getSignatureStatuses, sendTransaction } = node.methods;
  node.methods.sendTransaction = (params) => {
    sendTransaction?.(params);
    throw new RpcError(-32002, 'Not enough SOL', { err: 'InsufficientFundsForFee' });
  };
  await pay();
  expect(paymentsTo(chain, destination)).toHaveLength(1);

  node.methods.getSignatureStatuses = () => ({ context: { slot: 1 }, value: [null] });
  node.methods.getBlockHeight = (params) => Number(getBlockHeight?.(params)) + 300;
  setTimeout(() => Object.assign(node.methods, { getBlockHeight, getSignatureStatuses }), 2_000);
  await pay();
  expect(paymentsTo(chain, destination)).toHaveLength(2);
});

test('what landed long before a restart is known, also at a node without a history', async () => {
  const { chain, heliusUrl, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 4n * oneSol });
  const order = { asset: sol, amount: oneSol, destination: unusedSolanaAddress() };
  const payment = await wallet.buildRatePricedTransfer(order);
  node.faults = { getSignatureStatuses: { status: 503 } };
  const lost = expect(payment.commit()).rejects.toThrow(BroadcastUncertainException);
  await vi.waitFor(() => expect(paymentsTo(chain, order.destination)).toHaveLength(1), patience);
  await wallet.close();
  await lost;
  chain.mine(400);

  node.faults = {};
  const { getSignatureStatuses } = node.methods;
  node.methods.getSignatureStatuses = (params) => {
    if (JSON.stringify(params).includes('searchTransactionHistory')) {
      throw new RpcError(-32011, 'Transaction history is not available from this node');
    }
    return getSignatureStatuses?.(params);
  };
  const again = walletAt('/support/wallet_1', { proxyRpcUrl: heliusUrl });
  await again.open();
  await expect(again.buildRatePricedTransfer(order)).rejects.toThrow(ArrivedPaymentException);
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
  await expect(payment.commit()).rejects.toThrow(TransactionException);
  expect(node.requests).not.toContain('sendTransaction');
  expect(await totalOf(wallet)).toBe(oneSol);
  disk.mockRestore();
  await payment.commit();
});

function paymentsTo(chain: SolanaChain, address: string) {
  return chain.transactionsAt(chain.slot).filter(({ addresses }) => addresses.some((one) => one === address));
}

/** In a place of its own, where no wallet would open it. */
function tokenAccountWith({
  amount,
  mint,
  owner,
}: {
  readonly amount: bigint;
  readonly mint: string;
  readonly owner: string;
}): EncodedAccount {
  const data = getTokenEncoder().encode({
    mint: mint as Address,
    owner: owner as Address,
    amount,
    delegate: null,
    state: AccountState.Initialized,
    isNative: null,
    delegatedAmount: 0n,
    closeAuthority: null,
    extensions: [{ __kind: 'TransferFeeAmount', withheldAmount: 0n }],
  });
  return {
    address: unusedSolanaAddress() as Address,
    data: new Uint8Array(data),
    executable: false,
    lamports: lamports(3_000_000n),
    programAddress: token2022Program as Address,
    space: BigInt(data.length),
  };
}
