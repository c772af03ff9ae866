/*
 * Turns a finished restore into a running backup. It checks the profile and the account, switches
 * the backup on if needed, and marks the restored wallets as published. Then it takes one of two
 * ways: a device with an earlier baseline syncs, so that its newer data is merged, while one
 * without takes the payload over directly. Both ways give the number of records for the result.
 */
import { AppLogger } from '../../utils/logger';
import type { RestorePlan } from '../restore/restore_plan';
import { SeedCoverage } from '../seeds/seed_coverage';
import { refuseUnavailable } from './account_errors';
import { accountKeyFor } from './account_key';
import { RestoreAdoption } from './account_outcomes';
import { applyLocally } from './apply_locally';
import type { CloudBackupTools } from './cloud_backup_parts';
import { verifiedAs } from './cloud_backup_sync_state';
import { decoysIn } from './decoy_seeds';
import { beginWith } from './enable_backup';
import { BackupStateException } from './sync_exceptions';
import { type SyncOutcome, SyncPublished, SyncUpToDate } from './sync_outcome';

interface FinishedRestore {
  readonly plan: RestorePlan;
  /** The wallet of each restored phrase. */
  readonly walletIds: ReadonlyMap<string, string>;
  /**
   * Called only on the way with an earlier baseline, after the state was marked dirty.
   */
  readonly sync: () => Promise<SyncOutcome>;
}

/** Has the backup on after a restore from it. */
export async function adoptRestore(
  tools: CloudBackupTools,
  { plan, sync, walletIds }: FinishedRestore,
): Promise<RestoreAdoption> {
  const { baselines, decoyLoaded, states, store } = tools;
  // Comes first, so that a decoy session neither asks for the account nor changes any state.
  if (decoyLoaded()) {
    throw new BackupStateException('a restore cannot be adopted during a decoy session');
  }
  const status = await store.accountStatus();
  // Must pass before the account's key is compared or stored, as an account may come without its
  // id.
  refuseUnavailable(status);
  const { accountKey, enabled } = await states.read();
  // A backup that is on with this same account is kept as it is. One that is off, or belongs to
  // another account, begins anew.
  if (!enabled || accountKey !== accountKeyFor(status)) {
    await beginWith(tools, status, 'restore');
  }
  // Read after beginWith, so the choice below rests on the baseline as that call left it.
  const hadBackup = (await baselines.read()).generationId !== null;
  // Enrolled before any sync, so the sync already finds these phrases published and their wallets
  // needn't be read again.
  const enrolled = await enrol(tools, plan, walletIds);
  const recordsApplied = hadBackup ? await bringInStep(tools, { plan, sync }) : await beginFrom(tools, plan);
  AppLogger.i(
    `CloudBackup: restore adopted — ${enrolled} wallet(s) enrolled, ${recordsApplied} record(s) here.`,
  );
  return new RestoreAdoption({ recordsApplied });
}

async function enrol(
  { clock, coverage, registry }: CloudBackupTools,
  { branches, seeds }: RestorePlan,
  walletIds: ReadonlyMap<string, string>,
): Promise<number> {
  const known = new Set(seeds.map(({ fingerprint }) => fingerprint));
  let enrolled = 0;
  for (const [fingerprint, walletId] of walletIds) {
    const wallet = registry.byId(walletId);
    // A wallet that is gone from the registry, or whose fingerprint isn't in the plan, is passed
    // over and not counted.
    if (wallet && known.has(fingerprint)) {
      await coverage.put(
        new SeedCoverage({
          key: walletId,
          coin: wallet.coin.name,
          state: 'published',
          fingerprint,
          updatedAtMs: clock.now(),
          publishedGenerationId: branches[0]?.header.generationId ?? null,
        }),
      );
      enrolled += 1;
    }
  }
  return enrolled;
}

/** For a device that had this backup on before: what was typed here since then is newer than the backup. */
async function bringInStep(
  tools: CloudBackupTools,
  { plan: { payload }, sync }: Pick<FinishedRestore, 'plan' | 'sync'>,
): Promise<number> {
  // The mark is stored before the sync begins, so it outlasts a sync that fails.
  await tools.states.update((state) => state.dirtyFor('restore'));
  const outcome = await sync();
  // Any other outcome counts as no records, but doesn't undo the enrolment.
  if (!(outcome instanceof SyncPublished || outcome instanceof SyncUpToDate)) {
    return 0;
  }
  // Counts live records in the sections that this device has a collector for. Two such sections
  // with 3 and 2 live records give 5, whether or not those records were new here.
  const sets = tools.collectors.collectors.flatMap(({ codec }) => payload.sections.get(codec.name) ?? []);
  return sets.reduce((sum, { live }) => sum + live.length, 0);
}

/** For a device that was made from this backup, and goes on from there. */
async function beginFrom(tools: CloudBackupTools, plan: RestorePlan): Promise<number> {
  const { clock, decoys, states } = tools;
  const { branches, generationCount, payload } = plan;
  const [first, ...forks] = branches;
  // Without a branch nothing is applied: no records and no digests.
  const { digests, records } = first
    ? await applyLocally(tools, { payload, generationId: first.header.generationId, local: null })
    : { records: 0, digests: new Map<string, string>() };
  const nowMs = clock.now();
  // With one branch the device now equals the backup, so it is verified and no longer dirty. With
  // two, spreading false adds nothing, and the dirty mark stays as it was.
  await states.update((state) =>
    state.copyWith({
      lastRemoteCheckAtMs: nowMs,
      sectionDigests: digests,
      remoteGenerationCount: generationCount,
      // Several branches have still to be merged.
      ...(first &&
        forks.length === 0 && { ...verifiedAs(first.header, nowMs), dirty: false, dirtyReasons: [] }),
    }),
  );
  // Last, once the records are applied and the state is stored, and only if there is a part that
  // keeps decoys.
  await decoys?.sawBackup(decoysIn(payload));
  return records;
}
