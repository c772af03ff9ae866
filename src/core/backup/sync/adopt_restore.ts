import { AppLogger } from '../../utils/logger';
import type { RestorePlan } from '../restore/restore_plan';
import { SeedCoverage } from '../seeds/seed_coverage';
import { refuseUnavailable } from './account_errors';
import { RestoreAdoption } from './account_outcomes';
import { applyLocally } from './apply_locally';
import type { CloudBackupTools } from './cloud_backup_parts';
import { decoysIn } from './decoy_seeds';
import { enabledWith } from './enable_backup';
import { BackupStateException } from './sync_exceptions';

/** Switches the backup on for a device that was made from it. `walletIds` gives the wallet of each restored phrase. */
export async function adoptRestore(
  tools: CloudBackupTools,
  plan: RestorePlan,
  walletIds: ReadonlyMap<string, string>,
): Promise<RestoreAdoption> {
  const { clock, coverage, decoyLoaded, decoys, registry, states, store } = tools;
  if (decoyLoaded()) {
    throw new BackupStateException('a restore cannot be adopted during a decoy session');
  }
  const status = await store.accountStatus();
  refuseUnavailable(status);
  const { branches, generationCount, payload, seeds } = plan;
  const [first, ...forks] = branches;
  await states.update((state) => state.copyWith(enabledWith(status)));

  const known = new Set(seeds.map(({ fingerprint }) => fingerprint));
  let enrolled = 0;
  for (const [fingerprint, walletId] of walletIds) {
    const wallet = registry.byId(walletId);
    if (wallet && known.has(fingerprint)) {
      await coverage.put(
        new SeedCoverage({
          key: walletId,
          coin: wallet.coin.name,
          state: 'published',
          fingerprint,
          updatedAtMs: clock.now(),
          publishedGenerationId: first?.header.generationId ?? null,
        }),
      );
      enrolled += 1;
    }
  }

  const applied = first
    ? await applyLocally(tools, { payload, generationId: first.header.generationId, local: null })
    : { records: 0, digests: new Map<string, string>() };
  const trusted = first && forks.length === 0 ? first.header : null;
  const nowMs = clock.now();
  await states.update((state) =>
    state.copyWith({
      lastRemoteCheckAtMs: nowMs,
      sectionDigests: applied.digests,
      remoteGenerationCount: generationCount,
      ...(trusted
        ? {
            lastVerifiedGenerationId: trusted.generationId,
            lastVerifiedLamport: trusted.lamport,
            lastVerifiedAtMs: nowMs,
            dirty: false,
            dirtyReasons: [],
          }
        : { dirty: true, dirtyReasons: ['restore'] }),
    }),
  );
  await decoys?.sawBackup(decoysIn(payload));
  const trust = trusted ? `trusting ${trusted.generationId}` : 'merge pending';
  AppLogger.i(
    `CloudBackup: restore adopted — ${enrolled} wallet(s) enrolled, ${applied.records} record(s) applied, ${trust}.`,
  );
  return new RestoreAdoption({ recordsApplied: applied.records });
}
