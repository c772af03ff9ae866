import type { Asset } from '#/core/assets/asset';
import type { KeyFileLocation } from '#/core/keystore/key_file';
import { SecretGenerator } from '#/core/security/secret_generator';
import { AppLogger } from '#/core/utils/logger';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import type { TokenWalletServices } from '#/core/wallet/token_wallet_services';
import { HostFileSystem } from '#/platform/files/host_file_system';
import type { HostLink } from '#/platform/host_link';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { startLocalHost } from '../host/testing/local_host';
import type { LocalServer } from '../practice/servers/local_server';
import { timed } from './timed';

interface PairPlan<Wallet> {
  /** Not started yet. */
  readonly node: LocalServer;
  readonly tokens: readonly Asset[];
  readonly create: (file: KeyFileLocation, services: TokenWalletServices, link: HostLink) => Wallet;
}

export interface WalletPair<Wallet> {
  readonly first: Wallet;
  /** Of the same file. */
  readonly again: Wallet;
}

/** Measures wallets over the real host services and a local node, all of which end with it. */
export async function withWalletPair<Wallet extends LifecycleWallet>(
  { create, node, tokens }: PairPlan<Wallet>,
  measure: (pair: WalletPair<Wallet>) => Promise<number>,
): Promise<number> {
  AppLogger.init(() => {});
  const host = await startLocalHost();
  await node.start();
  const link = await host.connect();
  const file = { path: '/support/wallet', password: new SecretGenerator().walletPassword() };
  const services: TokenWalletServices = {
    clock: { now: Date.now, elapsed: () => performance.now() },
    http: hostHttpClients(link.services.http),
    files: new HostFileSystem(link),
    jobs: new FakeBackgroundJobs(),
    nodeUrl: node.url,
    nodeFailover: async () => null,
    tokenCatalog: () => tokens,
    hidesDust: () => true,
    hidesUnknownTokens: () => true,
    onTokenFound: () => {},
  };
  const pair = { first: create(file, services, link), again: create(file, services, link) };
  try {
    return await measure(pair);
  } finally {
    await pair.first.close();
    await pair.again.close();
    await node.stop();
    await host.stop();
  }
}

/** How long a closed wallet takes to open with all its balances. */
export async function timeOpening(
  { again, first }: WalletPair<LifecycleWallet>,
  balanceCount: number,
): Promise<number> {
  await first.generate();
  await first.close();
  return timed(async () => {
    await again.open();
    if ((await again.getBalances()).size !== balanceCount) {
      throw new Error('Some balances are missing.');
    }
  });
}
