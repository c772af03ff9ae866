import { expect, test } from 'vitest';
import type { Break } from '../../../../practice/bitcoin/electrum_server';
import { RpcError } from '../../../../practice/servers/json_rpc';
import { NetworkException, WalletClosedException } from '../../error/exceptions';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  InsufficientFundsException,
  RepeatedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import {
  activityOf,
  balanceOf,
  buildPayment,
  type ChainName,
  chainNames,
  startChainWorld,
} from './testing/chain_world';

const broadcast = 'blockchain.transaction.broadcast';
const moments: readonly Break['when'][] = ['asked', 'done', 'answering'];

test.each(chainNames.flatMap((name) => moments.map((when) => [name, when] as const)))(
  '%s: a connection that breaks when the server has %s leaves the payment open, and nothing is paid twice',
  async (name, when) => {
    const world = await startChainWorld(name);
    const wallet = await world.walletWith(50_000n);
    const payment = await buildPayment(wallet, await world.strangersAddress(), 20_000n);
    const left = 30_000n - payment.fee;
    const change = [left, left];
    await wallet.pauseSync();
    world.server.breaks = { method: broadcast, when };
    await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
    await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
    expect(await balanceOf(wallet)).toEqual(change);
    await world.server.stop();
    await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
    await expect(buildPayment(wallet, await world.strangersAddress(), 40_000n)).rejects.toBeInstanceOf(
      InsufficientFundsException,
    );
    await wallet.close();

    const again = world.walletAt();
    await again.open();
    expect(await balanceOf(again)).toEqual(change);
    expect(await activityOf(again)).toMatchObject([{ amount: -20_000n, confirmations: 0 }, {}]);
    world.server.breaks = null;
    await world.server.start();
    await again.startSync();
    await again.syncNow();
    world.chain.mine();
    await again.syncNow();
    expect(await activityOf(again)).toContainEqual({
      amount: -20_000n,
      confirmations: 1,
      fee: payment.fee,
    });
  },
);

test.each(chainNames)('%s: what never left or was refused can be paid again', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const payment = await buildPayment(wallet, await world.strangersAddress(), 20_000n);
  await world.server.stop();
  const failures: Readonly<Record<ChainName, readonly [unsent: string, refused: string]>> = {
    bitcoin: ['Broadcast failed: ElectrumConn', 'Broadcast failed: the transaction was rejected'],
    bitcoinCash: ['The Bitcoin Cash send did not go out: ', 'The network refused the Bitcoin Cash send: the'],
  };
  await expect(payment.commit()).rejects.toThrow(
    expect.objectContaining({
      constructor: NetworkException,
      message: expect.stringContaining(failures[name][0]),
    }),
  );
  expect(await balanceOf(wallet)).toEqual([50_000n, 50_000n]);

  await world.server.start();
  world.server.refusal = 'dust';
  await expect(payment.commit()).rejects.toThrow(failures[name][1]);
  expect(await balanceOf(wallet)).toEqual([50_000n, 50_000n]);

  world.server.refusal = null;
  expect(await Promise.all([payment.commit(), payment.commit()])).toEqual([payment.id, payment.id]);
  expect(world.server.requests.filter((method) => method === broadcast)).toHaveLength(2);
});

test.each(chainNames)('%s: what a server refuses and passes on all the same is paid once', async (name) => {
  const { chain, server, strangersAddress, walletWith } = await startChainWorld(name);
  const wallet = await walletWith(50_000n, 50_000n);
  const take = server.methods[broadcast];
  server.methods[broadcast] = (params) => {
    take?.(params);
    throw new RpcError(1, 'the transaction was rejected by network rules');
  };
  const payee = await strangersAddress();
  const payment = await buildPayment(wallet, payee, 20_000n);
  expect(await payment.commit()).toBe(payment.id);
  expect(chain.paymentsTo(payee)).toHaveLength(1);
  const other = await buildPayment(wallet, await strangersAddress(), 20_000n);
  server.breaks = { method: 'blockchain.transaction.get', when: 'asked' };
  await expect(other.commit()).rejects.toThrow(BroadcastUncertainException);
});

test.each(chainNames)('%s: what was refused and arrives all the same is not paid again', async (name) => {
  const { chain, server, strangersAddress, walletWith } = await startChainWorld(name);
  const wallet = await walletWith(50_000n, 50_000n);
  let raw = '';
  const take = server.methods[broadcast];
  server.methods[broadcast] = (params) => {
    raw = String(params);
    throw new RpcError(1, 'the transaction was rejected by network rules');
  };
  const payee = await strangersAddress();
  const payment = await buildPayment(wallet, payee, 20_000n);
  await expect(payment.commit()).rejects.toBeInstanceOf(TransactionException);
  Object.assign(server.methods, { [broadcast]: take });
  chain.submit(raw);
  await wallet.syncNow();
  await expect(buildPayment(wallet, payee, 20_000n)).rejects.toEqual(new ArrivedPaymentException(payment.id));
  expect(chain.paymentsTo(payee)).toHaveLength(1);
});

test('who was refused "all", and has paid the same payee less since, can send all that is left', async () => {
  const { chain, server, strangersAddress, walletWith } = await startChainWorld('bitcoin');
  const wallet = await walletWith(50_000n, 50_000n);
  const payee = await strangersAddress();
  server.refusal = 'min relay fee not met';
  const refused = await buildPayment(wallet, payee, 'all');
  await expect(refused.commit()).rejects.toBeInstanceOf(TransactionException);
  server.refusal = null;
  await (await buildPayment(wallet, payee, 5_000n)).commit();
  await wallet.syncNow();
  await (await buildPayment(wallet, payee, 'all')).commit();
  expect(chain.paymentsTo(payee)).toHaveLength(2);
});

test('what a full disk keeps from leaving costs nothing', async () => {
  const world = await startChainWorld('bitcoinCash');
  const wallet = await world.walletWith(50_000n);
  const payment = await buildPayment(wallet, await world.strangersAddress(), 20_000n);
  await world.files.delete(world.statePath);
  await world.files.makeFolder(world.statePath);
  await expect(payment.commit()).rejects.toMatchObject({ reason: 'unrecorded' });
  expect(world.server.requests).not.toContain(broadcast);
  expect(await balanceOf(wallet)).toEqual([50_000n, 50_000n]);
  await world.files.deleteTree(world.statePath);
  await payment.commit();
});

test.each(chainNames)('%s: of two payments with the same coins only the first is sent', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const address = await world.strangersAddress();
  const [first, second, third] = [
    await buildPayment(wallet, address, 20_000n),
    await buildPayment(wallet, address, 'all'),
    await buildPayment(wallet, address, 10_000n),
  ];
  await third.discard();
  await expect(third.commit()).rejects.toThrow('given up');
  await first.commit();
  await expect(second.commit()).rejects.toThrow('are spent already');
  // The change of the first needn't wait for a block.
  const next = await buildPayment(wallet, address, 10_000n);
  await next.commit();
  const left = 20_000n - first.fee - next.fee;
  expect(await balanceOf(wallet)).toEqual([left, left]);
  await wallet.close();
  await expect(second.commit()).rejects.toBeInstanceOf(WalletClosedException);
});

test.each(chainNames)('%s: a payment that the server forgets stays and goes out again', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  world.chain.mine();
  const payment = await buildPayment(wallet, await world.strangersAddress(), 20_000n);
  await payment.commit();
  await wallet.syncNow();
  await wallet.pauseSync();
  world.clock.advance(100_000_000); // Nobody has mined it yet.
  world.chain.forgetUnconfirmed();
  world.server.breaks = { method: broadcast, when: 'asked' };
  await wallet.resumeSync();
  await wallet.syncNow();
  expect((await balanceOf(wallet))[0]).toBe(30_000n - payment.fee);
  world.server.breaks = null;
  world.clock.advance(2_000);
  await wallet.syncNow();
  expect(world.chain.transaction(payment.id)).not.toBeNull();
});

test.each(chainNames)('%s: what nobody has when the app opens a day later never leaves', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const stranger = await world.strangersAddress();
  const payment = await buildPayment(wallet, stranger, 20_000n);
  await wallet.pauseSync();
  world.server.breaks = { method: broadcast, when: 'asked' };
  await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  await wallet.close();
  world.clock.advance(86_400_000);
  world.server.breaks = null;
  const again = world.walletAt();
  await again.open();
  // No server was asked yet.
  await expect(buildPayment(again, stranger, 20_000n)).rejects.toBeInstanceOf(RepeatedPaymentException);
  await again.startSync();
  await again.syncNow();
  world.clock.advance(60_000);
  await again.syncNow();
  expect(await balanceOf(again)).toEqual([50_000n, 50_000n]);
  expect(world.chain.transaction(payment.id)).toBeNull();
  await (await buildPayment(again, stranger, 20_000n)).commit();
});

test.each(chainNames)('%s: a payment that left yesterday is no order for today', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const stranger = await world.strangersAddress();
  const payment = await buildPayment(wallet, stranger, 20_000n);
  await wallet.pauseSync();
  world.server.breaks = { method: broadcast, when: 'done' };
  await expect(payment.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  await wallet.close();
  world.chain.mine();
  world.clock.advance(2 * 86_400_000);

  const again = world.walletAt();
  await again.open();
  // Its coins are spent, which is all that this server tells.
  Object.assign(world.server, { breaks: null, refusal: 'bad-txns-inputs-missingorspent' });
  await expect(buildPayment(again, stranger, 20_000n)).rejects.toBeInstanceOf(RepeatedPaymentException);
  world.server.refusal = null;
  await again.startSync();
  await again.syncNow();
  await expect(buildPayment(again, stranger, 20_000n)).rejects.toEqual(
    new ArrivedPaymentException(payment.id),
  );
});

test.each(chainNames)('%s: a sent payment that nobody takes any more shows as failed', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const payment = await buildPayment(wallet, await world.strangersAddress(), 'all');
  await payment.commit();
  await wallet.syncNow();
  world.chain.forgetUnconfirmed();
  world.server.refusal = 'dust';
  await wallet.syncNow();
  world.clock.advance(3_600_000);
  await wallet.syncNow();
  expect(await balanceOf(wallet)).toEqual([50_000n, 50_000n]);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -payment.amount, fee: 0n }, {}]);
  world.clock.advance(60_000);
  world.chain.pay(await wallet.getAddress(), 1_000n);
  await wallet.syncNow();
  expect(await activityOf(wallet)).toMatchObject([
    { amount: 1_000n },
    { amount: -payment.amount },
    { amount: 50_000n },
  ]);
});

test('a payment whose coins another device has sent to the same payee leaves no failed row', async () => {
  const { chain, stranger, twin, wallet } = await loseDepositBesideTwin();
  const raised = await buildPayment(twin, stranger, 20_000n, { feeRate: 5 });
  await raised.commit();
  chain.mine();
  await wallet.syncNow();
  await wallet.syncNow();
  // Both blocks can have the same time.
  expect(new Set((await activityOf(wallet)).map(({ amount }) => amount))).toEqual(
    new Set([-20_000n, 50_000n]),
  );
  // Who took it for unsent would pay for the same once more.
  expect(wallet.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId: raised.id });
  const again = buildPayment(wallet, stranger, 20_000n, { paysFor: 'swap 1' });
  await expect(again).rejects.toEqual(new ArrivedPaymentException(raised.id));
});

test('a payment whose coins went to the same payee for something else has not arrived', async () => {
  const { chain, stranger, twin, wallet } = await loseDepositBesideTwin();
  await (await buildPayment(twin, stranger, 5_000n)).commit();
  chain.mine();
  await wallet.syncNow();
  await wallet.syncNow();
  expect(wallet.whatBecameOf('swap 1')?.kind).toBe('unsent');
  await (await buildPayment(wallet, stranger, 20_000n, { paysFor: 'swap 1' })).commit();
});

/** Two devices have one phrase. The first has paid a stranger for a swap, and the network has forgotten it. */
async function loseDepositBesideTwin() {
  const { chain, strangersAddress, walletAt, walletWith } = await startChainWorld('bitcoin');
  const wallet = await walletWith(50_000n);
  const twin = walletAt('/support/wallet_2');
  await twin.restore({ seed: await wallet.getRestoreInfo(), passphrase: '' });
  await twin.startSync();
  await twin.syncNow();
  const stranger = await strangersAddress();
  await (await buildPayment(wallet, stranger, 20_000n, { paysFor: 'swap 1' })).commit();
  chain.forgetUnconfirmed();
  return { chain, stranger, twin, wallet };
}

/** The server takes the wallet's only payment no more. Gives it, because others still have it. */
async function loseAtServer({
  chain,
  files,
  server,
  statePath,
}: Awaited<ReturnType<typeof startChainWorld>>): Promise<string> {
  const [{ raw }] = Object.values(JSON.parse(await files.readText(statePath)).pending) as [{ raw: string }];
  chain.forgetUnconfirmed();
  Object.assign(server, { breaks: null, refusal: 'dust' });
  return raw;
}

test.each(['sent', 'unclear'])(
  'a payment that was %s and given up never arrives beside the next one',
  async (told) => {
    const world = await startChainWorld('bitcoinCash');
    const { chain, clock, server, strangersAddress, walletWith } = world;
    const wallet = await walletWith(50_000n);
    const stranger = await strangersAddress();
    const pay = async () => (await buildPayment(wallet, stranger, 20_000n)).commit();
    server.breaks = told === 'unclear' ? { method: broadcast, when: 'done' } : null;
    await pay().catch(() => {});
    await wallet.store();
    const raw = await loseAtServer(world);
    await wallet.syncNow();
    // A clock that a person sets back must not make it last.
    clock.setWall(clock.now() - 30 * 86_400_000);
    await wallet.syncNow();
    clock.advance(3_600_000);
    await wallet.syncNow();
    clock.advance(14 * 86_400_000); // So long nodes keep it.
    await wallet.syncNow();
    server.refusal = null;
    chain.pay(await wallet.getAddress(), 90_000n);
    chain.mine();
    await wallet.syncNow();
    await pay();
    chain.mine();
    expect(() => chain.submit(raw)).toThrow();
  },
);

test('a payment that was given up does not arrive beside the same one when it ousts what was sent in between', async () => {
  const world = await startChainWorld('bitcoinCash');
  const { chain, clock, server, strangersAddress, walletWith } = world;
  const wallet = await walletWith(50_000n);
  const stranger = await strangersAddress();
  const pay = async (address: string, amount: bigint) =>
    (await buildPayment(wallet, address, amount)).commit();
  await pay(stranger, 20_000n);
  await wallet.store();
  const raw = await loseAtServer(world);
  await wallet.syncNow();
  clock.advance(3_600_000);
  await wallet.syncNow();
  server.refusal = null;
  chain.pay(await wallet.getAddress(), 90_000n);
  chain.mine();
  await wallet.syncNow();
  await pay(await wallet.getAddress(), 1_000n);
  await wallet.syncNow();
  await pay(stranger, 20_000n);
  chain.forgetUnconfirmed();
  chain.submit(raw); // A miner had it all the time.
  chain.mine();
  clock.advance(60_000); // The wallet reminds the network of what waits.
  await wallet.syncNow();
  chain.mine();
  expect(chain.paymentsTo(stranger)).toHaveLength(1);
});

test.each([
  ['sent', null],
  ['unclear', { method: broadcast, when: 'done' } as const],
])(
  'a payment that was %s and given up, and arrives after all, is told before the next one',
  async (_, breaks) => {
    const world = await startChainWorld('bitcoinCash');
    const { chain, clock, server, strangersAddress, walletAt, walletWith } = world;
    const wallet = await walletWith(50_000n);
    const stranger = await strangersAddress();
    server.breaks = breaks;
    const payment = await buildPayment(wallet, stranger, 20_000n);
    await payment.commit().catch(() => {});
    await wallet.close();
    const raw = await loseAtServer(world);
    const again = walletAt();
    await again.open();
    await again.startSync();
    await again.syncNow();
    clock.advance(3_600_000);
    await again.syncNow();
    server.refusal = null;

    const next = await buildPayment(again, stranger, 20_100n); // As many dollars.
    chain.submit(raw); // Another server had it.
    chain.mine();
    await expect(next.commit()).rejects.toBeInstanceOf(TransactionException);
    await again.syncNow();
    await expect(buildPayment(again, stranger, 20_000n)).rejects.toEqual(
      new ArrivedPaymentException(payment.id),
    );
  },
);

test.each(chainNames)('%s: a stored payment with a flipped bit counts as none', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  await wallet.pauseSync();
  await (await buildPayment(wallet, await world.strangersAddress(), 20_000n)).commit();
  await wallet.close();
  await world.changeState('204e0000', '204e0004');
  const again = world.walletAt();
  await again.open();
  expect(await balanceOf(again)).toEqual([50_000n, 50_000n]);
});

test.each(chainNames)('%s: a stored coin with a flipped bit is worth what the chain says', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  await wallet.close();
  await world.changeState('50c30000', '50c30004');
  const again = world.walletAt();
  await again.open();
  await again.startSync();
  expect(await balanceOf(again)).toEqual([50_000n, 50_000n]);
  const payment = await buildPayment(again, await world.strangersAddress(), 20_000n);
  await payment.commit();
  expect(world.chain.feeOf(payment.id)).toBe(payment.fee);
});

test.each([
  ['txn-already-known', 'sent'],
  ['Transaction already in block chain', 'sent'],
  ['Transaction outputs already in utxo set', 'sent'],
  ['server busy - request timed out', 'uncertain'],
  ['bad-txns-inputs-missingorspent', 'refused'],
])('a server that answers "%s" means: %s', async (answer, outcome) => {
  const world = await startChainWorld('bitcoin');
  const wallet = await world.walletWith(50_000n);
  const payment = await buildPayment(wallet, await world.strangersAddress(), 20_000n);
  world.server.refusal = answer;
  expect(
    await payment.commit().then(
      () => 'sent',
      (error) => (error instanceof BroadcastUncertainException ? 'uncertain' : 'refused'),
    ),
  ).toBe(outcome);
  const isPending = outcome !== 'refused';
  expect((await balanceOf(wallet))[0]).toBe(isPending ? 30_000n - payment.fee : 50_000n);
});
