import { onTestFinished } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { HostDatabases } from '#/platform/databases/host_databases';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { HostSockets } from '#/platform/sockets/host_sockets';
import { ElectrumServer } from '../../../../../e2e/servers/electrum_server';
import { bitcoinCashRules } from '../../../../../e2e/servers/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from '../../../../../e2e/servers/local_chain/bitcoin_rules';
import { LocalChain } from '../../../../../e2e/servers/local_chain/local_chain';
import { startServer } from '../../../../../e2e/servers/start_server';
import { startLocalHost } from '../../../../../host/testing/local_host';
import { nativeAsset } from '../../../assets/native_asset';
import { SecretGenerator } from '../../../security/secret_generator';
import { BitcoinWallet } from '../../bitcoin/bitcoin_wallet';
import { BitcoinCashWallet } from '../../bitcoin_cash/bitcoin_cash_wallet';
import type { PendingTransaction } from '../../pending_transaction';

const chains = {
  bitcoin: { rules: bitcoinRules, Wallet: BitcoinWallet },
  bitcoinCash: { rules: bitcoinCashRules, Wallet: BitcoinCashWallet },
};

export type ChainName = keyof typeof chains;
export type ChainWallet = BitcoinWallet | BitcoinCashWallet;

export const chainNames: readonly ChainName[] = ['bitcoin', 'bitcoinCash'];

/** A local chain with a server, and wallets over the real host services. All of it ends with the test. */
export async function startChainWorld(name: ChainName) {
  const { Wallet, rules } = chains[name];
  const chain = new LocalChain(rules);
  const startNode = () => startServer(new ElectrumServer(chain));
  const server = await startNode();
  const host = await startLocalHost();
  const link = await host.connect();
  onTestFinished(() => host.stop());
  const clock = new FakeClock(Date.now());
  const files = new HostFileSystem(link);
  const services = {
    clock,
    files,
    databases: new HostDatabases(link.services.databases),
    sockets: new HostSockets(link.services.sockets),
    jobs: new FakeBackgroundJobs(),
  };
  const password = new SecretGenerator().walletPassword();
  /** Where wallets go when their server fails. */
  const otherUrls: string[] = [];
  return {
    chain,
    server,
    startNode,
    clock,
    files,
    otherUrls,
    /** The wallet of this file, not open yet. */
    walletAt(path = '/support/wallet_1'): ChainWallet {
      const nodeFailover = async () => otherUrls.shift() ?? null;
      const wallet = new Wallet({ path, password }, { ...services, nodeUrl: server.url, nodeFailover });
      onTestFinished(() => wallet.close());
      return wallet;
    },
    /** A new wallet that syncs. Its coins are confirmed and worth as much as these. */
    async walletWith(...coins: readonly bigint[]): Promise<ChainWallet> {
      const wallet = this.walletAt();
      await wallet.generate();
      await wallet.startSync();
      for (const coin of coins) {
        chain.pay(await wallet.getAddress(), coin);
        await wallet.syncNow();
      }
      chain.mine();
      await wallet.syncNow();
      return wallet;
    },
    /** An address of somebody else. */
    async strangersAddress(): Promise<string> {
      const stranger = this.walletAt('/support/wallet_of_a_stranger');
      await stranger.generate();
      return stranger.getAddress();
    },
  };
}

/** What it has, and what of that it can spend. */
export async function balanceOf(wallet: ChainWallet): Promise<readonly (bigint | undefined)[]> {
  const balance = (await wallet.getBalances()).get(nativeAsset(wallet.coin).id);
  return [balance?.total, balance?.unlocked];
}

/** The newest rows; what went out is below 0. */
export async function activityOf(wallet: ChainWallet) {
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  return transfers.map(({ amount, confirmations, feeAtomic, incoming }) => ({
    amount: incoming ? amount : -amount,
    confirmations,
    fee: feeAtomic,
  }));
}

export function buildPayment(
  wallet: ChainWallet,
  destination: string,
  amount: bigint | 'all',
  feeRate = 1,
): Promise<PendingTransaction> {
  const asset = nativeAsset(wallet.coin);
  const order = { asset, destination, feeRate };
  return wallet.buildRatePricedTransfer(
    amount === 'all' ? { ...order, amount: 0n, sweep: true } : { ...order, amount },
  );
}
