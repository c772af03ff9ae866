import { setTimeout as wait } from 'node:timers/promises';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { SecretGenerator } from '#/core/security/secret_generator';
import { bitcoinAccountKey, deriveBitcoinScripts } from '#/core/wallet/bitcoin/bitcoin_keys';
import { BitcoinWallet } from '#/core/wallet/bitcoin/bitcoin_wallet';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { HostSockets } from '#/platform/sockets/host_sockets';
import { ElectrumWallet } from '../e2e/strangers/electrum_wallet';
import { startLocalHost } from '../host/testing/local_host';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { bitcoinRules } from '../practice/bitcoin/local_chain/bitcoin_rules';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import type { Bench } from './bench';
import { timed } from './timed';

const phrase = {
  mnemonic: 'legal winner thank year wave sausage worth useful legal winner thank yellow',
  passphrase: '',
  path: 'bip84',
} as const;
const payments = 500;

export default [
  {
    name: 'First sync of a Bitcoin wallet with 500 payments',
    unit: 'ms',
    allowed: 1000,
    run: () => withWallet((wallet) => timed(() => wallet.syncNow())),
  },
  {
    name: "The same sync by Debian's `electrum`",
    unit: 'ms',
    allowed: null,
    run: syncWithElectrum,
  },
  {
    name: 'A further sync of it without news',
    unit: 'ms',
    allowed: 50,
    run: () =>
      withWallet(async (wallet) => {
        await wallet.syncNow();
        return timed(() => wallet.syncNow());
      }),
  },
  {
    name: 'A payment of all its 500 coins, signed',
    unit: 'ms',
    allowed: 3000,
    run: () =>
      withWallet(async (wallet) => {
        await wallet.syncNow();
        const asset = nativeAsset(CoinType.bitcoin);
        const destination = await wallet.getAddress();
        const order = { amount: 0n, asset, destination, feeRate: 1, sweep: true };
        return timed(() => wallet.buildRatePricedTransfer(order));
      }),
  },
] satisfies Bench[];

/** Restored and not synced yet. Jobs run in this thread, which costs about as much as a worker of the page. */
async function withWallet(measure: (wallet: BitcoinWallet) => Promise<number>): Promise<number> {
  const host = await startLocalHost();
  const server = new ElectrumServer();
  await server.start();
  const link = await host.connect();
  const wallet = new BitcoinWallet(
    { path: '/support/wallet', password: new SecretGenerator().walletPassword() },
    {
      clock: { now: Date.now, elapsed: () => performance.now() },
      databases: new FakeDatabases(),
      files: new HostFileSystem(link),
      jobs: new FakeBackgroundJobs(),
      nodeFailover: async () => null,
      nodeUrl: server.url,
      sockets: new HostSockets(link.services.sockets),
    },
  );
  try {
    await payWallet(server);
    const { mnemonic: seed, passphrase, path: scriptType } = phrase;
    await wallet.restore({ seed, passphrase, derivation: { scriptType } });
    return await measure(wallet);
  } finally {
    await wallet.close();
    await server.stop();
    await host.stop();
  }
}

async function syncWithElectrum(): Promise<number> {
  const server = new ElectrumServer(new LocalChain(bitcoinRules, 0));
  await server.start();
  await payWallet(server);
  const other = await ElectrumWallet.start(server);
  try {
    const accountKey = await bitcoinAccountKey(phrase);
    return await timed(async () => {
      await other.watch(accountKey);
      while ((await other.balance()) < payments * 10_000) {
        await wait(5);
      }
    });
  } finally {
    await other.stop();
    await server.stop();
  }
}

/** Five payments to each address, each in a block of its own. */
async function payWallet({ chain }: ElectrumServer): Promise<void> {
  const range = { accountKey: await bitcoinAccountKey(phrase), path: phrase.path, chain: 'receive' } as const;
  const scripts = deriveBitcoinScripts({ ...range, start: 0, count: payments / 5 });
  for (const { address } of scripts.flatMap((script) => Array(5).fill(script))) {
    chain.pay(address, 10_000n);
    chain.mine();
  }
}
