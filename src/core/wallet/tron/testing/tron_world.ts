import { onTestFinished } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { startServer } from '../../../../../e2e/servers/start_server';
import { startTron } from '../../../../../e2e/servers/start_tron';
import { TronNode } from '../../../../../e2e/servers/tron_node';
import { startLocalHost } from '../../../../../host/testing/local_host';
import type { Asset } from '../../../assets/asset';
import { VerifiedAssets } from '../../../assets/verified_assets';
import { SecretGenerator } from '../../../security/secret_generator';
import { TronProxyHistorySource } from '../history/tron_proxy_history_source';
import { trx } from '../stage_tron_transfer';
import { TronWallet } from '../tron_wallet';

export const { usdtOnTron: usdt } = VerifiedAssets;
export const oneTrx = 1_000_000n;
export const oneDollar = 1_000_000n;

/** A small chain with an indexer, and wallets over the real host services. All of it ends with the test. */
export async function startTronWorld() {
  const { chain, history, node } = await startTron();
  const host = await startLocalHost();
  const link = await host.connect();
  onTestFinished(() => host.stop());
  const http = hostHttpClients(link.services.http);
  const clock = new FakeClock(Date.now());
  const services = { clock, http, files: new HostFileSystem(link), jobs: new FakeBackgroundJobs() };
  const password = new SecretGenerator().walletPassword();
  /** Where wallets go when their node fails. */
  const otherUrls: string[] = [];
  const settings = { hidesDust: true, hidesUnknownTokens: true, tokens: [usdt] };
  const found: Asset[] = [];
  const walletAt = (path = '/support/wallet_1'): TronWallet => {
    const wallet = new TronWallet(
      { path, password },
      {
        ...services,
        nodeUrl: node.url,
        nodeFailover: async () => otherUrls.shift() ?? null,
        apiKey: '',
        historySource: new TronProxyHistorySource(http, history.url),
        tokenCatalog: () => settings.tokens,
        hidesDust: () => settings.hidesDust,
        hidesUnknownTokens: () => settings.hidesUnknownTokens,
        onTokenFound: (token) => void found.push(token),
      },
    );
    onTestFinished(() => wallet.close());
    return wallet;
  };
  return {
    chain,
    node,
    history,
    clock,
    files: services.files,
    otherUrls,
    /** What the user has chosen. Wallets read it each time. */
    settings,
    /** Tokens that the activity told of. */
    found,
    startNode: () => startServer(new TronNode(null, chain)),
    /** The wallet of this file, not open yet. */
    walletAt,
    /** A new wallet that syncs and has this much. */
    async walletWith({ sun = 0n, dollars = 0n }, path?: string): Promise<TronWallet> {
      const wallet = walletAt(path);
      await wallet.generate();
      const address = await wallet.getAddress();
      if (sun > 0n) {
        chain.pay(address, sun);
      }
      if (dollars > 0n) {
        chain.mint(usdt.contract ?? '', address, dollars);
      }
      await chain.mine();
      await wallet.startSync();
      await wallet.syncNow();
      return wallet;
    },
    /** New blocks, of which the wallets know. */
    async mine(wallets: readonly TronWallet[], count = 1): Promise<void> {
      await chain.mine(count);
      clock.advance(3_000 * count);
      await Promise.all(wallets.map((wallet) => wallet.syncNow()));
    },
  };
}

export async function totalOf(wallet: TronWallet, asset = trx): Promise<bigint | undefined> {
  return (await wallet.getBalances()).get(asset.id)?.total;
}

/** The newest rows; what went out is below 0. */
export async function activityOf(wallet: TronWallet) {
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  return transfers.map(({ amount, assetId, confirmations, feeAtomic, incoming, purpose }) => ({
    amount: incoming ? amount : -amount,
    assetId,
    confirmations,
    fee: feeAtomic,
    purpose,
  }));
}
