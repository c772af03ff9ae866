import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { ElectrumServer } from '../../../../../practice/bitcoin/electrum_server';
import { bitcoinCashRules } from '../../../../../practice/bitcoin/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from '../../../../../practice/bitcoin/local_chain/bitcoin_rules';
import { LocalChain } from '../../../../../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../../../../../practice/servers/start_server';
import { nativeAsset } from '../../../assets/native_asset';
import { SecretGenerator } from '../../../security/secret_generator';
import { BitcoinWallet } from '../../bitcoin/bitcoin_wallet';
import { BitcoinCashWallet } from '../../bitcoin_cash/bitcoin_cash_wallet';
import type { PendingTransaction } from '../../pending_transaction';
import { startKillableApp } from '../../testing/killable_app';
import type { RatePricedOrder } from '../../wallet_capabilities';

const chains = {
  bitcoin: { rules: bitcoinRules, Wallet: BitcoinWallet, sideFile: '.bdk.sqlite' },
  bitcoinCash: { rules: bitcoinCashRules, Wallet: BitcoinCashWallet, sideFile: '.bch.json' },
};

export type ChainName = keyof typeof chains;
export type ChainWallet = BitcoinWallet | BitcoinCashWallet;

export const chainNames: readonly ChainName[] = ['bitcoin', 'bitcoinCash'];

/** A local chain with a server, and wallets over the real host services. All of it ends with the test. */
export async function startChainWorld(name: ChainName, firstHeight?: number) {
  const { Wallet, rules, sideFile } = chains[name];
  const chain = new LocalChain(rules, firstHeight);
  const startNode = () => startServer(new ElectrumServer(chain));
  const server = await startNode();
  const app = await startKillableApp();
  const { files } = app.services;
  const clock = new FakeClock(Date.now());
  const jobs = new FakeBackgroundJobs();
  const password = new SecretGenerator().walletPassword();
  /** Where wallets go when their server fails. */
  const otherUrls: string[] = [];
  const walletPath = '/support/wallet_1';
  const statePath = walletPath + sideFile;
  const walletAt = (path = walletPath): ChainWallet => {
    const nodeFailover = async () => otherUrls.shift() ?? null;
    const services = { ...app.services, clock, jobs, nodeUrl: server.url, nodeFailover };
    const wallet = new Wallet({ path, password }, services);
    app.closeWithTest(wallet);
    return wallet;
  };
  return {
    chain,
    server,
    startNode,
    clock,
    files,
    killApp: app.kill,
    otherUrls,
    /** Where the first wallet keeps what it learnt. */
    statePath,
    /** Writes one text in place of another, of the same length, into what the first wallet has learnt. */
    async changeState(text: string, other: string): Promise<void> {
      const bytes = Buffer.from(await files.readBytes(statePath));
      if (!bytes.includes(text)) {
        throw new Error(`"${text}" is not in ${statePath}`);
      }
      for (let at = bytes.indexOf(text); at >= 0; at = bytes.indexOf(text)) {
        bytes.write(other, at);
      }
      await files.writeBytes(statePath, bytes);
    },
    /** The wallet of this file, not open yet. */
    walletAt,
    /** A new wallet that syncs. Its coins are confirmed and worth as much as these. */
    async walletWith(...coins: readonly bigint[]): Promise<ChainWallet> {
      const wallet = walletAt();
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
      const stranger = walletAt('/support/wallet_of_a_stranger');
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
  options: Partial<RatePricedOrder> = {},
): Promise<PendingTransaction> {
  const asset = nativeAsset(wallet.coin);
  const order = { asset, destination, feeRate: 1, ...options };
  return wallet.buildRatePricedTransfer(
    amount === 'all' ? { ...order, amount: 0n, sweep: true } : { ...order, amount },
  );
}
