/*
 * Takes two Zano wallets through payment, restart and restore against a local host that is started
 * afresh for each test. The wallets reach their engine and files through the shared `link`, which
 * `connect()` replaces. `walletAt` reads that variable when it is called, so a wallet belongs to
 * the connection of its time and new ones must be made after a restart. Results that take time are
 * polled for with `patience`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { HostEngines } from '#/platform/engines/host_engines';
import { HostFileSystem } from '#/platform/files/host_file_system';
import type { HostLink } from '#/platform/host_link';
import { fundAddress } from '../../../../host/engines/zano/fund_address';
import { type LocalHost, startLocalHost } from '../../../../host/testing/local_host';
import { VerifiedAssets } from '../../assets/verified_assets';
import { ZanoSendOptions } from '../chain_send_options';
import { SyncedSyncStatus } from '../sync_status';
import { EngineGate } from './engine_gate';
import { ZanoFfiWallet } from './zano_ffi_wallet';

/**
 * Amounts are bigints in the smallest unit, 10^12 to one ZANO, so `fee` is 10^10 or 0.01 ZANO.
 */
const oneZano = 10n ** 12n;
const fee = oneZano / 100n;
const patience = { timeout: 20_000, interval: 50 };

let host: LocalHost;
let link: HostLink;
beforeEach(async () => {
  host = await startLocalHost();
  await connect();
});
afterEach(() => host.stop());

/** Starts the page's part anew. */
async function connect(): Promise<void> {
  link = await host.connect();
  await host.control('engines.configure', {
    engine: 'zano',
    settings: { blockTime: 100, scanSpeed: 10_000_000 },
  });
}

/** Each in an engine of its own, as on two computers. */
function walletAt(name: string): ZanoFfiWallet {
  const files = new HostFileSystem(link);
  return new ZanoFfiWallet(
    { path: `/support/${name}`, password: 'a password' },
    {
      gate: new EngineGate({ engines: new HostEngines(link), files }),
      files,
      clock: new FakeClock(),
      nodeUrl: 'https://node.test:443',
      nodeFailover: async () => null,
      nodeHealthCheck: async () => true,
      hidesDust: () => true,
    },
  );
}

async function synced(wallet: ZanoFfiWallet): Promise<void> {
  // The end of `startSync()` is not yet the end of the scan, so the status is polled as well.
  await wallet.startSync();
  await vi.waitUntil(() => wallet.currentSyncStatus instanceof SyncedSyncStatus, patience);
}

async function zanoOf(wallet: ZanoFfiWallet) {
  // Undefined as long as the balances have no entry for ZANO, hence the `?.` where it is polled.
  return (await wallet.getBalances()).get(VerifiedAssets.zano.id);
}

test('wallets are created, pay each other, survive the end of the app and are restored', async () => {
  const payer = walletAt('payer');
  const seed = await payer.generate();
  await payer.store();
  const payerAddress = await payer.getAddress();
  await fundAddress(host.dataFolder, payerAddress, '5', 'ZANO');
  const receiver = walletAt('receiver');
  await receiver.generate();
  const receiverAddress = await receiver.getAddress();
  expect(await payer.validateAddress(` ${receiverAddress} `)).toBe(true);
  expect(await payer.validateAddress(receiverAddress.slice(0, -1))).toBe(false);

  // The payer has to scan its 5 ZANO before it can spend them.
  await Promise.all([synced(payer), synced(receiver)]);
  const txId = await payer.submitTransfer({
    amount: 2n * oneZano,
    assetId: VerifiedAssets.zano.id,
    comment: 'for the bread',
    destination: receiverAddress,
    fee,
    options: new ZanoSendOptions(),
  });
  // Waits for `unlocked` rather than `total`, since the confirmations are checked next.
  await vi.waitUntil(async () => (await zanoOf(receiver))?.unlocked === 2n * oneZano, patience);
  const {
    transfers: [received],
  } = await receiver.getTransfersPage({ limit: 10, offset: 0 });
  expect(received).toMatchObject({ txId, amount: 2n * oneZano, incoming: true, comment: 'for the bread' });
  expect(received?.confirmations).toBeGreaterThanOrEqual(10);
  // 5 funded, 2 sent and 0.01 paid as fee leave 2.99 ZANO, or 2_990_000_000_000n.
  expect(await zanoOf(payer)).toMatchObject({ total: 3n * oneZano - fee });

  await host.restart();
  await connect();
  for (const lost of [payer, receiver]) {
    void lost.close(); // Only its polls can still be stopped.
  }
  // The same name gives the same path, so this opens the stored files, while `restored` has a new
  // folder and nothing but the seed.
  const reopened = walletAt('payer');
  await reopened.open();
  const restored = walletAt('restored');
  await restored.restore({ seed, passphrase: '' });
  expect([await reopened.getAddress(), await restored.getAddress()]).toEqual([payerAddress, payerAddress]);
  // Before the scan is done a balance would be too low, so the call must reject instead of giving
  // one.
  await expect(restored.getBalances()).rejects.toThrow('unavailable while recovery scans');
  await Promise.all([synced(reopened), synced(restored)]);
  for (const wallet of [reopened, restored]) {
    expect(await zanoOf(wallet)).toMatchObject({ total: 3n * oneZano - fee });
    await wallet.close();
  }
});
