import { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { SecretGenerator } from '#/core/security/secret_generator';
import { AppLogger } from '#/core/utils/logger';
import { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { EtherscanHistorySource } from '#/core/wallet/evm/history/etherscan_history_source';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { EthereumChain } from '../e2e/servers/ethereum_chain';
import { EthereumNode } from '../e2e/servers/ethereum_node';
import { startLocalHost } from '../host/testing/local_host';
import type { Bench } from './bench';
import { timed } from './timed';

const ether = nativeAsset(CoinType.ethereum);
const tokenCount = 50;

export default [
  {
    name: 'An Ethereum wallet opened, with the balances of 50 tokens',
    unit: 'ms',
    allowed: 400,
    run: () =>
      withWallets(async ({ first, again }) => {
        await first.generate();
        await first.close();
        return timed(async () => {
          await again.open();
          if ((await again.getBalances()).size !== tokenCount + 1) {
            throw new Error('Some balances are missing.');
          }
        });
      }),
  },
  {
    name: 'An Ethereum payment handed over',
    unit: 'ms',
    allowed: 300,
    run: () =>
      withWallets(async ({ chain, first }) => {
        await first.generate();
        const destination = await first.getAddress();
        await chain.pay(destination, 10n ** 18n);
        await chain.mine();
        const order = { amount: 1n, asset: ether, destination, feeRate: 2 };
        const payment = await first.buildRatePricedTransfer(order);
        return timed(() => payment.commit());
      }),
  },
] satisfies Bench[];

interface Wallets {
  readonly chain: EthereumChain;
  readonly first: EvmWallet;
  /** Of the same file. */
  readonly again: EvmWallet;
}

async function withWallets(measure: (wallets: Wallets) => Promise<number>): Promise<number> {
  AppLogger.init(() => {});
  const host = await startLocalHost();
  const chain = await EthereumChain.start();
  const node = new EthereumNode(null, chain);
  await node.start();
  const link = await host.connect();
  const clock = { now: Date.now, elapsed: () => performance.now() };
  const http = hostHttpClients(link.services.http);
  const tokens = Array.from({ length: tokenCount }, (_, index) => {
    const contract = `0x${(0x1000 + index).toString(16).padStart(40, '0')}`;
    return new Asset({ id: `ethereum:${contract}`, ticker: `T${index}`, name: '', decimals: 18, contract });
  });
  const file = { path: '/support/wallet', password: new SecretGenerator().walletPassword() };
  const createWallet = () =>
    new EvmWallet(file, {
      clock,
      http,
      files: new HostFileSystem(link),
      jobs: new FakeBackgroundJobs(),
      nodeUrl: node.url,
      nodeFailover: async () => null,
      historySource: EtherscanHistorySource.forNetwork({ clock, http }, '', node.url),
      tokenCatalog: () => tokens,
      hidesDust: () => true,
      hidesUnknownTokens: () => true,
      onTokenFound: () => {},
    });
  const wallets = { chain, first: createWallet(), again: createWallet() };
  try {
    return await measure(wallets);
  } finally {
    await wallets.first.close();
    await wallets.again.close();
    await node.stop();
    await chain.stop();
    await host.stop();
  }
}
