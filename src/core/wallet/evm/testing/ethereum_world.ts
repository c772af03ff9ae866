import { onTestFinished } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { EthereumNode } from '../../../../../e2e/servers/ethereum_node';
import { startEthereum } from '../../../../../e2e/servers/start_ethereum';
import { startServer } from '../../../../../e2e/servers/start_server';
import { startLocalHost } from '../../../../../host/testing/local_host';
import type { Asset } from '../../../assets/asset';
import { contractTokenSpecFor } from '../../../assets/contract_token_spec';
import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { SecretGenerator } from '../../../security/secret_generator';
import { EvmWallet } from '../evm_wallet';
import { EtherscanHistorySource } from '../history/etherscan_history_source';

export const ether = nativeAsset(CoinType.ethereum);
export const usdt = builtInToken('USDT');
export const usdc = builtInToken('USDC');
export const oneEther = 10n ** 18n;

/** A real node with an indexer, and wallets over the real host services. All of it ends with the test. */
export async function startEthereumWorld() {
  const { chain, history, node } = await startEthereum();
  const host = await startLocalHost();
  const link = await host.connect();
  onTestFinished(() => host.stop());
  const http = hostHttpClients(link.services.http);
  const clock = new FakeClock(Date.now());
  const services = { clock, http, files: new HostFileSystem(link), jobs: new FakeBackgroundJobs() };
  const password = new SecretGenerator().walletPassword();
  /** Where wallets go when their node fails. */
  const otherUrls: string[] = [];
  const settings = { hidesDust: true, hidesUnknownTokens: true, tokens: [usdt, usdc] };
  const found: Asset[] = [];
  const indexer = { name: 'indexer', url: `${history.url}/eth/history`, chainId: null, apiKey: null };
  const walletAt = (path = '/support/wallet_1'): EvmWallet => {
    const wallet = new EvmWallet(
      { path, password },
      {
        ...services,
        nodeUrl: node.url,
        nodeFailover: async () => otherUrls.shift() ?? null,
        historySource: new EtherscanHistorySource({ ...services, endpoints: [indexer] }),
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
    startNode: () => startServer(new EthereumNode(null, chain)),
    /** The wallet of this file, not open yet. */
    walletAt,
    /** A new wallet that syncs and has this much. */
    async walletWith({ wei = 0n, dollars = 0n }, path?: string): Promise<EvmWallet> {
      const wallet = walletAt(path);
      await wallet.generate();
      const address = await wallet.getAddress();
      if (wei > 0n) {
        await chain.pay(address, wei);
      }
      if (dollars > 0n) {
        await chain.mint(usdt.contract ?? '', address, dollars);
      }
      await chain.mine();
      await wallet.startSync();
      await wallet.syncNow();
      return wallet;
    },
    /** A new block, of which the wallets and the indexer know. */
    async mine(...wallets: readonly EvmWallet[]): Promise<void> {
      await chain.mine();
      clock.advance(3_000);
      await Promise.all(wallets.map((wallet) => wallet.syncNow()));
    },
  };
}

export async function totalOf(wallet: EvmWallet, asset = ether): Promise<bigint | undefined> {
  return (await wallet.getBalances()).get(asset.id)?.total;
}

/** The newest rows; what went out is below 0. */
export async function activityOf(wallet: EvmWallet) {
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  return transfers.map(({ amount, assetId, confirmations, feeAtomic, incoming, purpose }) => ({
    amount: incoming ? amount : -amount,
    assetId,
    confirmations,
    fee: feeAtomic,
    purpose,
  }));
}

function builtInToken(ticker: string): Asset {
  const token = contractTokenSpecFor(CoinType.ethereum)?.builtInTokens.find(
    (asset) => asset.ticker === ticker,
  );
  if (!token) {
    throw new Error(`There is no ${ticker}.`);
  }
  return token;
}
