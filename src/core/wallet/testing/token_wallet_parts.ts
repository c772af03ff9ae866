import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import type { Asset } from '../../assets/asset';
import { nativeAsset } from '../../assets/native_asset';
import { SecretGenerator } from '../../security/secret_generator';
import type { LifecycleWallet } from '../lifecycle_wallet';
import type { WalletEngineOps } from '../wallet_capabilities';
import { startKillableApp } from './killable_app';

/** What the wallets of chains with tokens work with: the real host services, which end with the test. */
export async function startTokenWalletParts(tokens: readonly Asset[]) {
  const app = await startKillableApp();
  const clock = new FakeClock(Date.now());
  /** Where wallets go when their node fails. */
  const otherUrls: string[] = [];
  /** What the user has chosen. Wallets read it each time. */
  const settings = { hidesDust: true, hidesUnknownTokens: true, tokens };
  /** Tokens that the activity told of. */
  const found: Asset[] = [];
  const password = new SecretGenerator().walletPassword();
  return {
    closeWithTest: app.closeWithTest,
    fileAt: (path: string) => ({ path, password }),
    /** For the test. */
    controls: { clock, files: app.services.files, killApp: app.kill, otherUrls, settings, found },
    /** For the wallets. */
    services: () => ({
      ...app.services,
      clock,
      jobs: new FakeBackgroundJobs(),
      nodeFailover: async () => otherUrls.shift() ?? null,
      tokenCatalog: () => settings.tokens,
      hidesDust: () => settings.hidesDust,
      hidesUnknownTokens: () => settings.hidesUnknownTokens,
      onTokenFound: (token: Asset) => void found.push(token),
    }),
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
