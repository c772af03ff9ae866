import { onTestFinished } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { HostWebSockets } from '#/platform/web_sockets/host_web_sockets';
import { SolanaNode } from '../../../../../e2e/servers/solana_node';
import { startServer } from '../../../../../e2e/servers/start_server';
import { startSolana } from '../../../../../e2e/servers/start_solana';
import { startLocalHost } from '../../../../../host/testing/local_host';
import type { Asset } from '../../../assets/asset';
import { contractTokenSpecFor } from '../../../assets/contract_token_spec';
import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { SecretGenerator } from '../../../security/secret_generator';
import { SolanaWallet } from '../solana_wallet';

export const sol = nativeAsset(CoinType.solana);
export const usdc = builtInToken('USDC');
export const oneSol = 10n ** 9n;

/** A running chain with its nodes, and wallets over the real host services. All of it ends with the test. */
export async function startSolanaWorld() {
  const { chain, helius, node } = await startSolana();
  const host = await startLocalHost();
  const link = await host.connect();
  onTestFinished(() => host.stop());
  const clock = new FakeClock(Date.now());
  const files = new HostFileSystem(link);
  const password = new SecretGenerator().walletPassword();
  /** Where wallets go when their node fails. */
  const otherUrls: string[] = [];
  /** What the user has chosen. Wallets read it each time. */
  const settings = { hidesDust: true, hidesUnknownTokens: true, tokens: [usdc] };
  const found: Asset[] = [];
  const walletAt = (path = '/support/wallet_1', { proxyRpcUrl = '' } = {}): SolanaWallet => {
    const wallet = new SolanaWallet(
      { path, password },
      {
        clock: { now: () => clock.now(), elapsed: () => clock.elapsed() + performance.now() },
        files,
        http: hostHttpClients(link.services.http),
        jobs: new FakeBackgroundJobs(),
        webSockets: new HostWebSockets(link.services.webSockets),
        nodeUrl: node.url,
        nodeFailover: async () => otherUrls.shift() ?? null,
        heliusApiKey: '',
        proxyRpcUrl,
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
    helius,
    heliusUrl: `${helius.url}/solana/rpc`,
    clock,
    files,
    otherUrls,
    settings,
    /** Tokens that the activity told of. */
    found,
    startNode: () => startServer(new SolanaNode(null, chain)),
    /** The wallet of this file, not open yet. */
    walletAt,
    /** A new wallet that syncs and has this much. */
    async walletWith({ lamports = 0n, dollars = 0n }, ...at: Parameters<typeof walletAt>) {
      const wallet = walletAt(...at);
      await wallet.generate();
      const address = await wallet.getAddress();
      if (lamports > 0n) {
        chain.pay(address, lamports);
      }
      if (dollars > 0n) {
        await chain.mint(usdc.contract ?? '', address, dollars);
      }
      await wallet.startSync();
      await wallet.syncNow();
      return wallet;
    },
  };
}

export async function totalOf(wallet: SolanaWallet, asset = sol): Promise<bigint | undefined> {
  return (await wallet.getBalances()).get(asset.id)?.total;
}

/** The newest rows; what went out is below 0. */
export async function activityOf(wallet: SolanaWallet, offset = 0) {
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset });
  return transfers.map(({ amount, assetId, confirmations, feeAtomic, incoming, purpose }) => ({
    amount: incoming ? amount : -amount,
    assetId,
    confirmations,
    fee: feeAtomic,
    purpose,
  }));
}

function builtInToken(ticker: string): Asset {
  const token = contractTokenSpecFor(CoinType.solana)?.builtInTokens.find((asset) => asset.ticker === ticker);
  if (!token) {
    throw new Error(`There is no ${ticker}.`);
  }
  return token;
}
