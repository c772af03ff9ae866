import { afterAll, beforeAll, type TestContext, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { PendingTransactionException } from '#/core/error/transaction_errors';
import { MoneroEngines } from '#/core/wallet/monero/monero_engines';
import { MoneroFfiWallet } from '#/core/wallet/monero/monero_ffi_wallet';
import { Node } from '#/core/wallet/node';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { HostEngines } from '#/platform/engines/host_engines';
import { HostFileSystem } from '#/platform/files/host_file_system';
import type { HostLink } from '#/platform/host_link';
import { MoneroPracticeNode } from '../../../practice/monero/monero_practice_node';
import { buildForTests } from '../../children/build_for_tests';
import { type LocalHost, startLocalHost } from '../../testing/local_host';
import { OtherWallet } from './testing/other_wallet';
import { PrivateMonerod } from './testing/private_monerod';

const xmr = nativeAsset(CoinType.monero).id;
const sent = 5_000_000_000_000n;

let host: LocalHost;
let link: HostLink;
let engines: MoneroEngines;

beforeAll(async () => {
  await buildForTests({ monero_thread: 'host/engines/monero/testing/regtest_thread.ts' });
  host = await startLocalHost();
  link = await host.connect();
  engines = new MoneroEngines(new HostEngines(link));
});
afterAll(() => host?.stop());

async function startDaemon({ onTestFinished }: TestContext): Promise<PrivateMonerod> {
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  return daemon;
}

interface Surroundings {
  readonly nextNode?: Pick<PrivateMonerod, 'address'>;
  readonly offline?: boolean;
}

function newWallet(
  name: string,
  node: Pick<PrivateMonerod, 'address'>,
  { nextNode = node, offline = false }: Surroundings = {},
): MoneroFfiWallet {
  return new MoneroFfiWallet(
    { path: `/support/${name}`, password: 'a password' },
    {
      engines,
      files: new HostFileSystem(link),
      clock: { now: () => Date.now(), elapsed: () => performance.now() },
      nodeUrl: `http://${node.address}`,
      nodeFailover: async () => `http://${nextNode.address}`,
      nodeHealthCheck: async (url) => (await fetch(`${url}/get_info`).catch(() => null)) !== null,
      offline,
    },
  );
}

async function balanceOf(wallet: MoneroFfiWallet): Promise<bigint> {
  return (await wallet.getBalances()).get(xmr)?.total ?? 0n;
}

// They mostly wait: for a wallet to look for blocks, which it does every 10 s, and to give up its daemon.
const { concurrent } = test;

concurrent('a payment between two wallets, while their daemon is lost on the way', async (context) => {
  const { expect } = context;
  const [first, second] = await Promise.all([startDaemon(context), startDaemon(context)]);
  const payer = newWallet('payer', first, { nextNode: second });
  const seed = await payer.generate();
  const payersAddress = await payer.getAddress();
  await first.mine(80, payersAddress, [second]);
  await payer.startSync();
  await expect.poll(() => payer.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
  const mined = await balanceOf(payer);
  expect(mined).toBeGreaterThan(sent);

  await first.stop();
  await second.mine(1, payersAddress);
  await expect.poll(() => balanceOf(payer)).toBeGreaterThan(mined);

  const receiver = newWallet('receiver', second);
  await receiver.generate();
  await receiver.startSync();
  const order = { amount: sent, asset: nativeAsset(CoinType.monero), feeRate: 0 };
  const payment = await payer.buildRatePricedTransfer({ ...order, destination: await receiver.getAddress() });
  expect(payment.amount).toBe(sent);
  const id = await payment.commit();
  await expect
    .poll(() => transfersOf(receiver))
    .toMatchObject([{ txId: id, amount: sent, confirmations: 0 }]);
  await second.mine(10, payersAddress);
  await expect
    .poll(() => transfersOf(receiver))
    .toMatchObject([{ txId: id, incoming: true, confirmations: 10 }]);
  expect((await receiver.getBalances()).get(xmr)).toMatchObject({ total: sent, unlocked: sent });

  const restored = newWallet('restored', second);
  await restored.restore({ seed, passphrase: '', restoreHeight: 0 });
  await restored.startSync();
  await expect.poll(() => restored.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
  const balance = await balanceOf(restored);
  await expect.poll(() => balanceOf(payer)).toBe(balance);
  expect(await transfersOf(restored)).toEqual(await transfersOf(payer));
  await Promise.all([payer, receiver, restored].map((wallet) => wallet.close()));
});

concurrent("payments from and to the Monero project's own wallet", async (context) => {
  const { expect } = context;
  const daemon = await startDaemon(context);
  const other = await OtherWallet.start(daemon);
  context.onTestFinished(() => other.stop());
  const miner = await other.address(0);
  await daemon.mine(80, miner);
  const wallet = newWallet('wallet', daemon);
  await wallet.generate();
  await wallet.startSync();
  const balances = async () => (await wallet.getBalances()).get(xmr);

  const half = { address: await wallet.getAddress(), amount: sent / 2n };
  await other.pay([half, half]);
  await daemon.mine(9, miner);
  await expect.poll(balances).toMatchObject({ total: sent, unlocked: 0n });
  await daemon.mine(1, miner);
  await expect.poll(balances).toMatchObject({ total: sent, unlocked: sent });

  // More than one of the two coins is worth, then the change.
  const order = { asset: nativeAsset(CoinType.monero), feeRate: 0, destination: await other.address(1) };
  const part = await wallet.buildRatePricedTransfer({ ...order, amount: (sent * 3n) / 4n });
  await part.commit();
  await daemon.mine(10, miner);
  const change = sent - part.amount - part.fee;
  await expect.poll(balances).toMatchObject({ total: change, unlocked: change });
  const rest = await wallet.buildRatePricedTransfer({ ...order, amount: 0n, sweep: true });
  expect(rest.amount + rest.fee).toBe(change);
  await rest.commit();
  await daemon.mine(10, miner);
  expect(await other.unlockedBalance(1)).toBe(part.amount + rest.amount);
  await expect.poll(balances).toMatchObject({ total: 0n });
  await expect
    .poll(() => transfersOf(wallet))
    .toMatchObject([
      { incoming: false, amount: rest.amount, confirmations: 10 },
      { incoming: false, amount: part.amount, confirmations: 20 },
      { incoming: true, amount: sent, confirmations: 30 },
    ]);
  await wallet.close();
});

concurrent('the activity after a rescan, a payment and a replaced block, and offline', async (context) => {
  const { expect } = context;
  const daemon = await startDaemon(context);
  const payer = newWallet('first_device', daemon);
  const seed = await payer.generate();
  const payersAddress = await payer.getAddress();
  const end = 80;
  await daemon.mine(end, payersAddress);
  await payer.startSync();

  const twin = newWallet('second_device', daemon);
  await twin.restore({ seed, passphrase: '', restoreHeight: end });
  await twin.startSync();
  await expect.poll(() => twin.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
  await expect.poll(() => balanceOf(payer)).toBeGreaterThan(await balanceOf(twin));
  await twin.rescan();
  await expect.poll(() => balanceOf(twin)).toBe(await balanceOf(payer));
  expect(await transfersOf(twin)).toEqual(await transfersOf(payer));

  const receiver = newWallet('receiving_device', daemon);
  await receiver.generate();
  const order = {
    asset: nativeAsset(CoinType.monero),
    feeRate: 0,
    destination: await receiver.getAddress(),
  };
  await receiver.startSync();
  const rival = await twin.buildRatePricedTransfer({ ...order, amount: 0n, sweep: true });
  const payment = await payer.buildRatePricedTransfer({ ...order, amount: sent });
  const balance = await balanceOf(payer);
  const txId = await payment.commit();
  expect(await balanceOf(payer)).toBe(balance - sent - payment.fee);
  const [newest] = await transfersOf(payer);
  expect(newest).toMatchObject({ txId, incoming: false, amount: sent, confirmations: 0 });
  await expect(rival.commit()).rejects.toThrow(PendingTransactionException);

  const unconfirmed = { txId, incoming: true, amount: sent, confirmations: 0 };
  await expect.poll(() => transfersOf(receiver)).toMatchObject([unconfirmed]);
  await receiver.close();
  const offline = newWallet('receiving_device', daemon, { offline: true });
  await offline.open();
  expect(await transfersOf(offline)).toMatchObject([unconfirmed]);
  await offline.close();

  const reopened = newWallet('receiving_device', daemon);
  await reopened.open();
  await daemon.mine(1, payersAddress);
  await reopened.startSync();
  await expect.poll(() => transfersOf(reopened)).toMatchObject([{ txId, confirmations: 1 }]);
  await daemon.replaceLastBlock(payersAddress);
  await expect.poll(() => transfersOf(reopened)).toEqual([]);
  expect(await balanceOf(reopened)).toBe(0n);
  await Promise.all([payer, twin, reopened].map((wallet) => wallet.close()));
});

concurrent(
  'blocks that only one daemon ever had are forgotten at the next, however many',
  async (context) => {
    const { expect } = context;
    const [lonely, other] = await Promise.all([startDaemon(context), startDaemon(context)]);
    const wallet = newWallet('misled', lonely);
    await wallet.generate();
    const address = await wallet.getAddress();
    await lonely.mine(110, address);
    await wallet.startSync();
    await expect.poll(() => wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);

    const stranger = newWallet('stranger', other);
    await stranger.generate();
    await other.mine(130, await stranger.getAddress());
    await other.mine(1, address);
    await wallet.connectToNode(new Node({ address: `http://${other.address}`, state: 'connecting' }));
    await expect.poll(async () => (await transfersOf(wallet)).length).toBe(1);
    await expect.poll(() => wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
    await Promise.all([wallet, stranger].map((each) => each.close()));
  },
);

concurrent('a payment to oneself, and one behind the sign-in page of a hotel', async (context) => {
  const { expect } = context;
  const daemon = await startDaemon(context);
  const hotel = new MoneroPracticeNode(Number(daemon.address.split(':')[1]), async () => '');
  await hotel.start();
  context.onTestFinished(() => hotel.stop());
  const wallet = newWallet('alone', hotel);
  await wallet.generate();
  const destination = await wallet.getAddress();
  await daemon.mine(80, destination);
  await wallet.startSync();
  await expect.poll(() => wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);

  const order = { amount: sent, asset: nativeAsset(CoinType.monero), feeRate: 0, destination };
  const payment = await wallet.buildRatePricedTransfer(order);
  const txId = await payment.commit();
  const own = { txId, amount: 0n, feeAtomic: payment.fee, purpose: 'selfTransfer' };
  const inHistory = async () => (await transfersOf(wallet)).find((transfer) => transfer.txId === txId);
  await expect.poll(inHistory).toMatchObject(own);
  await daemon.mine(1, destination);
  await expect.poll(inHistory).toMatchObject({ ...own, confirmations: 1 });
  await wallet.rescan();
  await expect.poll(() => wallet.hasSyncedThisSession).toBe(true);
  expect(await inHistory()).toMatchObject(own);

  hotel.sendsGarbage = true;
  await expect(wallet.buildRatePricedTransfer(order)).rejects.toThrow(NetworkException);
  await wallet.close();
});

async function transfersOf(wallet: MoneroFfiWallet): Promise<readonly WalletTransfer[]> {
  return (await wallet.getTransfersPage({ limit: 10, offset: 0 })).transfers;
}
