/*
 * Joins the sync state, the coverage of the phrases and the wallet registry into one status. Both
 * stores are awaited first; after that the profile is checked and the registry read without
 * another wait, so both belong to the same moment. While the backup is off or decoyLoaded() is
 * true, the caller gets the disabled status and nothing of what was read.
 */
import type { WalletRegistry } from '../../registry/wallet_registry';
import { SeedCoverage } from '../seeds/seed_coverage';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import { type CloudProvider, cloudProviderNames, deviceCloudProvider } from '../transport/cloud_provider';
import { CloudBackupStatus } from './cloud_backup_status';
import type { SyncStateStore } from './sync_state_store';
import { WalletBackupStatus } from './wallet_backup_status';

interface StatusSources {
  readonly states: Pick<SyncStateStore, 'read'>;
  readonly coverage: Pick<SeedCoverageStore, 'all'>;
  readonly registry: Pick<WalletRegistry, 'all'>;
  /** Also true while the profile changes. */
  readonly decoyLoaded: () => boolean;
}

export async function readCloudBackupStatus({
  coverage,
  decoyLoaded,
  registry,
  states,
}: StatusSources): Promise<CloudBackupStatus> {
  const state = await states.read();
  // Keyed by wallet id. The list below follows the registry, so coverage of a wallet that is no
  // longer there is not shown, and a wallet without coverage appears as 'notCaptured'.
  const known = new Map((await coverage.all()).map((wallet) => [wallet.key, wallet]));
  // Asked after the waits: from here on nothing changes under us.
  if (decoyLoaded() || !state.enabled) {
    return CloudBackupStatus.disabled;
  }
  return new CloudBackupStatus({
    enabled: true,
    provider: providerNamed(state.provider),
    pauseReason: state.pauseReason,
    pauseDetail: state.pauseDetail,
    wallets: registry.all.map(
      ({ coin, displayName, id }) =>
        new WalletBackupStatus({
          walletId: id,
          displayName,
          coverage:
            known.get(id) ??
            new SeedCoverage({ key: id, coin: coin.name, state: 'notCaptured', updatedAtMs: 0 }),
        }),
    ),
    lastVerifiedAtMs: state.lastVerifiedAtMs,
    lastAttemptAtMs: state.lastAttemptAtMs,
    nextRetryAtMs: state.nextRetryAtMs,
    lastErrorText: state.lastErrorText,
    dirty: state.dirty,
    lastVerifiedGenerationId: state.lastVerifiedGenerationId,
    hasOtherPassword: state.hasOtherPassword,
  });
}

function providerNamed(name: string | null): CloudProvider | null {
  const providers: readonly CloudProvider[] = [deviceCloudProvider, 'icloud', 'googleDrive'];
  // Turns the stored name back into a provider, or null if none fits. The provider of this device
  // stands first and so wins if two share a name.
  return providers.find((provider) => cloudProviderNames[provider] === name) ?? null;
}
