import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { MoneroEngines } from '#/core/wallet/monero/monero_engines';
import { MoneroFfiWallet } from '#/core/wallet/monero/monero_ffi_wallet';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { HostEngines } from '#/platform/engines/host_engines';
import { HostFileSystem } from '#/platform/files/host_file_system';
import type { HostLink } from '#/platform/host_link';
import { buildForTests } from '../../children/build_for_tests';
import { type LocalHost, startLocalHost } from '../../testing/local_host';
import { OtherWallet } from './testing/other_wallet';
import { PrivateMonerod } from './testing/private_monerod';

const xmr = nativeAsset(CoinType.monero).id;
const sent = 5_000_000_000_000n;

let host: LocalHost;
let link: HostLink;
let first: PrivateMonerod;
let second: PrivateMonerod;

beforeAll(async () => {
  await buildForTests({ monero_thread: 'host/engines/monero/testing/regtest_thread.ts' });
  host = await startLocalHost();
  link = await host.connect();
  [first, second] = await Promise.all([PrivateMonerod.start(), PrivateMonerod.start()]);
});
afterAll(async () => {
  await host?.stop();
  await Promise.all([first?.stop(), second?.stop()]);
});

function newWallet(name: string, node: PrivateMonerod): MoneroFfiWallet {
  return new MoneroFfiWallet(
    { path: `/support/${name}`, password: 'a password' },
    {
      engines: new MoneroEngines(new HostEngines(link)),
      files: new HostFileSystem(link),
      clock: { now: () => Date.now(), elapsed: () => performance.now() },
      nodeUrl: `http://${node.address}`,
      nodeFailover: async () => `http://${second.address}`,
      nodeHealthCheck: async (url) => (await fetch(`${url}/get_info`).catch(() => null)) !== null,
    },
  );
}

async function balanceOf(wallet: MoneroFfiWallet): Promise<bigint> {
  return (await wallet.getBalances()).get(xmr)?.total ?? 0n;
}

test('a payment between two wallets, while their daemon is lost on the way', async () => {
  const payer = newWallet('payer', first);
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

test("payments from and to the Monero project's own wallet", async () => {
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  const other = await OtherWallet.start(daemon);
  onTestFinished(() => other.stop());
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

async function transfersOf(wallet: MoneroFfiWallet) {
  return (await wallet.getTransfersPage({ limit: 10, offset: 0 })).transfers;
}
