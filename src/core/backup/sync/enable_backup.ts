import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { CloudAccountStatus } from '../transport/cloud_account_status';
import { cloudProviderNames } from '../transport/cloud_provider';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { refuseUnavailable, refuseWithoutRealProfile } from './account_errors';
import { accountKeyFor } from './account_key';
import { adoptCoverage } from './adopt_coverage';
import type { BranchResolution } from './branch_resolution';
import { captureMissing } from './capture_missing';
import type { CloudBackupTools } from './cloud_backup_parts';
import { neverVerified, withoutTrouble } from './cloud_backup_sync_state';
import { ensureKeyset } from './ensure_keyset';
import { recordFailure } from './record_failure';
import type { RemoteSnapshot } from './remote_snapshot';
import { runSync } from './run_sync';
import type { SyncOutcome } from './sync_outcome';
import { writerBuild } from './writer_build';

/** Switches the backup on and makes the first one. Throws, and leaves it off, when the account can't be reached. */
export async function enableBackup(tools: CloudBackupTools): Promise<SyncOutcome> {
  const { clock, decoyLoaded, states, store } = tools;
  refuseWithoutRealProfile(decoyLoaded);
  const status = await store.authorize();
  refuseUnavailable(status);
  const { enabled, lastVerifiedGenerationId } = await states.read();
  await states.update((state) =>
    state.copyWith({ ...enabledWith(status), dirty: true, dirtyReasons: ['enable'] }),
  );
  AppLogger.i(`CloudBackup: enabled on ${cloudProviderNames[status.provider]}.`);

  let snapshot: RemoteSnapshot;
  try {
    snapshot = await snapshotForEnable(tools);
    await ensureKeyset(tools, snapshot);
  } catch (error) {
    return recordFailure(error, { ...tools, nowMs: clock.now() });
  }
  const resolution = await resolveTips(tools, snapshot);
  const hadBackup = enabled || lastVerifiedGenerationId !== null;
  if (resolution) {
    await adoptCoverage(tools, resolution.branches, hadBackup);
  }
  await captureMissing(tools, 'enable', { force: !resolution && hadBackup });
  return runSync(tools, 'enable', { snapshot, resolution });
}

/** Of a state whose device begins with the account's backup. */
export function enabledWith(status: CloudAccountStatus) {
  return {
    ...withoutTrouble,
    ...neverVerified,
    enabled: true,
    provider: cloudProviderNames[status.provider],
    accountKey: accountKeyFor(status),
    writerBuild,
    sectionDigests: new Map<string, string>(),
  };
}

/** An account that was emptied may say so once, and then begin anew. */
async function snapshotForEnable({ catalog }: CloudBackupTools): Promise<RemoteSnapshot> {
  try {
    return await catalog.snapshot();
  } catch (error) {
    if (error instanceof CloudStoreException && error.kind === 'remoteDeleted') {
      return catalog.snapshot();
    }
    throw error;
  }
}

async function resolveTips(
  { tips }: CloudBackupTools,
  snapshot: RemoteSnapshot,
): Promise<BranchResolution | null> {
  try {
    return await tips.resolve(snapshot);
  } catch (error) {
    AppLogger.w(
      `CloudBackup: enable could not read the account's tips (${errorType(error)}); capturing every wallet.`,
    );
    return null;
  }
}
