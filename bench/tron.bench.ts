import { Asset } from '#/core/assets/asset';
import { SecretGenerator } from '#/core/security/secret_generator';
import type { TronHistorySource } from '#/core/wallet/tron/history/tron_history_records';
import { tronAddressOf } from '#/core/wallet/tron/tron_address';
import { tronTokenAssetId } from '#/core/wallet/tron/tron_token_asset_id';
import { TronWallet } from '#/core/wallet/tron/tron_wallet';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { TronChain } from '../e2e/servers/tron_chain';
import { TronNode } from '../e2e/servers/tron_node';
import { startLocalHost } from '../host/testing/local_host';
import type { Bench } from './bench';
import { timed } from './timed';

const tokenCount = 50;
const recordCount = 5_000;

export default [
  {
    name: 'A Tron wallet opened, with the balances of 50 tokens',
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
    name: 'A page of Tron activity out of 5,000 transactions and 5,000 token transfers',
    unit: 'ms',
    allowed: 30,
    run: () =>
      withWallets(async ({ first }) => {
        await first.generate();
        await first.getTransfersPage({ limit: 10, offset: 0 });
        return timed(async () => {
          if ((await first.getTransfersPage({ limit: 10, offset: 4_000 })).transfers.length !== 10) {
            throw new Error('Some rows are missing.');
          }
        });
      }),
  },
] satisfies Bench[];

interface Wallets {
  readonly first: TronWallet;
  /** Of the same file. */
  readonly again: TronWallet;
}

async function withWallets(measure: (wallets: Wallets) => Promise<number>): Promise<number> {
  const host = await startLocalHost();
  const chain = await TronChain.start();
  const node = new TronNode(null, chain);
  await node.start();
  const link = await host.connect();
  const tokens = Array.from({ length: tokenCount }, (_, index) => {
    const contract = addressOf(index);
    return new Asset({
      id: tronTokenAssetId(contract),
      ticker: `T${index}`,
      name: '',
      decimals: 6,
      contract,
    });
  });
  const file = { path: '/support/wallet', password: new SecretGenerator().walletPassword() };
  const createWallet = () =>
    new TronWallet(file, {
      clock: { now: Date.now, elapsed: () => performance.now() },
      http: hostHttpClients(link.services.http),
      files: new HostFileSystem(link),
      jobs: new FakeBackgroundJobs(),
      nodeUrl: node.url,
      nodeFailover: async () => null,
      apiKey: '',
      historySource: longHistory(tokens[0]?.contract ?? ''),
      tokenCatalog: () => tokens,
      hidesDust: () => true,
      hidesUnknownTokens: () => true,
      onTokenFound: () => {},
    });
  const wallets = { first: createWallet(), again: createWallet() };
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

/** Comes in one page, so that only the wallet's own work is measured. */
function longHistory(contract: string): TronHistorySource {
  const numbers = Array.from({ length: recordCount }, (_, index) => recordCount - index);
  return {
    async transactions(owner) {
      const records = numbers.map((number) => ({
        txId: `tx${number}`,
        type: 'TransferContract',
        owner,
        to: contract,
        amount: 1n,
        fee: 0n,
        blockNumber: number,
        timestampMs: number * 3_000,
        isSuccess: true,
        internalIn: new Map(),
      }));
      return { records, fingerprint: null };
    },
    async tokenTransfers(to) {
      const records = numbers.map((number) => ({
        txId: `token${number}`,
        contract,
        type: 'Transfer',
        from: contract,
        to,
        value: 1n,
        timestampMs: number * 3_000,
        symbol: 'T',
        decimals: 6,
      }));
      return { records, fingerprint: null };
    },
  };
}

function addressOf(number: number): string {
  return tronAddressOf(Uint8Array.from({ length: 20 }, (_, at) => (at === 19 ? number + 1 : 7)));
}
