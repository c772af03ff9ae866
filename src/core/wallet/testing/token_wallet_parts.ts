import { onTestFinished } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { startLocalHost } from '../../../../host/testing/local_host';
import type { Asset } from '../../assets/asset';
import { nativeAsset } from '../../assets/native_asset';
import { SecretGenerator } from '../../security/secret_generator';
import type { LifecycleWallet } from '../lifecycle_wallet';
import type { WalletEngineOps } from '../wallet_capabilities';

/** What the wallets of chains with tokens work with: the real host services, which end with the test. */
export async function startTokenWalletParts(tokens: readonly Asset[]) {
  const host = await startLocalHost();
  const link = await host.connect();
  onTestFinished(() => host.stop());
  const clock = new FakeClock(Date.now());
  const files = new HostFileSystem(link);
  /** Where wallets go when their node fails. */
  const otherUrls: string[] = [];
  /** What the user has chosen. Wallets read it each time. */
  const settings = { hidesDust: true, hidesUnknownTokens: true, tokens };
  /** Tokens that the activity told of. */
  const found: Asset[] = [];
  const password = new SecretGenerator().walletPassword();
  return {
    link,
    fileAt: (path: string) => ({ path, password }),
    /** For the test. */
    controls: { clock, files, otherUrls, settings, found },
    /** For the wallets. */
    services: {
      clock,
      files,
      http: hostHttpClients(link.services.http),
      jobs: new FakeBackgroundJobs(),
      nodeFailover: async () => otherUrls.shift() ?? null,
      tokenCatalog: () => settings.tokens,
      hidesDust: () => settings.hidesDust,
      hidesUnknownTokens: () => settings.hidesUnknownTokens,
      onTokenFound: (token: Asset) => void found.push(token),
    },
  };
}

export async function totalOf(
  wallet: LifecycleWallet,
  { id }: Asset = nativeAsset(wallet.coin),
): Promise<bigint | undefined> {
  return (await wallet.getBalances()).get(id)?.total;
}

/** The newest rows; what went out is below 0. */
export async function activityOf(wallet: WalletEngineOps, offset = 0) {
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset });
  return transfers.map(({ amount, assetId, confirmations, feeAtomic, incoming, purpose }) => ({
    amount: incoming ? amount : -amount,
    assetId,
    confirmations,
    fee: feeAtomic,
    purpose,
  }));
}
