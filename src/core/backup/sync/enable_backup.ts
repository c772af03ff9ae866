/*
 * Turns the backup on in the local state, then reads the account and runs the first sync. The
 * checks on profile and account come before the first write, so a refusal changes nothing. After
 * that the order matters: the snapshot is needed for the keyset and the tips, and the tips decide
 * which coverage is adopted before missing wallets are captured. The same snapshot and resolution
 * are then handed to the sync.
 */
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
  // Has to be read before `beginWith`, which sets `enabled`: read afterwards, `hadBackup` would be
  // true even on a device that never had a backup.
  const { enabled, lastVerifiedGenerationId } = await states.read();
  await beginWith(tools, status, 'enable');
  AppLogger.i(`CloudBackup: enabled on ${cloudProviderNames[status.provider]}.`);

  let snapshot: RemoteSnapshot;
  try {
    snapshot = await snapshotForEnable(tools);
    await ensureKeyset(tools, snapshot);
  } catch (error) {
    // The backup is already on at this point, so the failure is recorded and given back as the
    // outcome instead of being thrown.
    return recordFailure(error, { ...tools, nowMs: clock.now() });
  }
  const resolution = await resolveTips(tools, snapshot);
  const hadBackup = enabled || lastVerifiedGenerationId !== null;
  if (resolution) {
    await adoptCoverage(tools, resolution.branches, hadBackup);
  }
  // Forced only when there is no resolution and the device had a backup before: its coverage may
  // then claim wallets that could not be compared with the account. On a first switch-on `force`
  // stays false.
  await captureMissing(tools, 'enable', { force: !resolution && hadBackup });
  return runSync(tools, 'enable', { snapshot, resolution });
}

/** The device begins with the backup of this account, and has it on. */
export async function beginWith(
  { baselines, states }: Pick<CloudBackupTools, 'baselines' | 'states'>,
  status: CloudAccountStatus,
  reason: string,
): Promise<void> {
  // The baselines are cleared before the new key is stored. If the app ends in between, the keys
  // still differ next time and the clearing is repeated; the other way round, old baselines would
  // pass for those of the new account.
  const accountKey = accountKeyFor(status);
  if ((await states.read()).accountKey !== accountKey) {
    // What was agreed on with another account says nothing about this one.
    await baselines.clear();
  }
  // The spreads come first, so the fields named after them win. With `dirty` set and the digests
  // emptied, nothing from an earlier backup is left to compare sections with.
  await states.update((state) =>
    state.copyWith({
      ...withoutTrouble,
      ...neverVerified,
      enabled: true,
      provider: cloudProviderNames[status.provider],
      accountKey,
      writerBuild,
      dirty: true,
      dirtyReasons: [reason],
      sectionDigests: new Map(),
    }),
  );
}

/** An account that was emptied may say so once, and then begin anew. */
async function snapshotForEnable({ catalog }: CloudBackupTools): Promise<RemoteSnapshot> {
  try {
    // The `await` matters: without it a rejection would bypass the `catch` and the second attempt.
    return await catalog.snapshot();
  } catch (error) {
    // There is just one more attempt. If that fails as well, its error goes to the caller, which
    // records it.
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
    // Unreadable tips don't stop the switch-on: null makes the caller skip adopting coverage.
    return await tips.resolve(snapshot);
  } catch (error) {
    AppLogger.w(
      `CloudBackup: enable could not read the account's tips (${errorType(error)}); capturing every wallet.`,
    );
    return null;
  }
}
