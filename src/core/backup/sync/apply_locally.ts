/*
 * Brings a backup's payload into the stores of this device, section by section, and notes what
 * both sides then agree on. After each write the store is collected again, and that result, not
 * the intention, decides the new baseline and whether the section gets a digest. Wallet names have
 * no collector and follow after the loop; the digest of the wallets depends on them. A section
 * that fails is logged and passed over, while an error outside the loop's try ends the run before
 * the baseline is settled.
 */
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { CollectContext } from '../collectors/collect_context';
import type { SectionCollector } from '../collectors/section_collector';
import type { BackupPayload } from '../format/backup_payload';
import type { RecordData, RecordSet } from '../format/records/record_set';
import { seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import { refuseWithoutRealProfile } from './account_errors';
import { walletIdsIn } from './baseline_keeper';
import type { CloudBackupTools } from './cloud_backup_parts';
import { digestsOfData } from './digests_of_data';
import type { LocalDigests } from './local_digests';
import { digestsOf, type LocalState } from './local_state';
import { settleSection } from './settle_section';
import { type RecordDigests, SyncBaseline } from './sync_baseline';
import { applyWalletNames, collectWalletNames, walletNamesIn, walletNamesSection } from './wallet_names';

interface AppliedBackup {
  readonly payload: BackupPayload;
  readonly generationId: string;
  /** What this device held when the backup was made or fetched. Null: whatever is here gives way. */
  readonly local: LocalState | null;
}

interface Applied {
  /** How many records were written or deleted. */
  readonly records: number;
  /** Of what the backup and this device agree on. Sections with news for the backup are missing. */
  readonly digests: LocalDigests;
}

type ApplyTools = Pick<
  CloudBackupTools,
  'baselines' | 'collectors' | 'coverage' | 'decoyLoaded' | 'registry' | 'renameDecoysOf'
>;

/** Writes what the backup holds into the stores of this device, but for what was changed here in the meantime. */
export async function applyLocally(
  tools: ApplyTools,
  { generationId, local, payload }: AppliedBackup,
): Promise<Applied> {
  const { baselines, collectors, coverage, decoyLoaded, registry } = tools;
  const identities = await coverage.identityMap(registry.all);
  const { listsOnlyApplied, sections } = await baselines.read();
  // The stored sections are a starting point only if listsOnlyApplied is set. Otherwise the map
  // starts empty, and a section that the backup lacks gets no entry from older runs.
  const baseline = new Map<string, RecordDigests>(listsOnlyApplied ? sections : []);
  const digests = new Map<string, string>();
  const names = walletNamesIn(payload);
  const sets = new Map([[walletNamesSection, names]]);
  for (const { codec } of collectors.collectors) {
    const set = payload.sections.get(codec.name);
    if (set) {
      sets.set(codec.name, set);
    }
  }
  // Must come before the first write: if the loop stops halfway, the baselines have already been
  // told which records were arriving.
  await baselines.noteArriving(sets, local);
  let records = 0;
  for (const collector of collectors.collectors) {
    // Stands outside the try, so that a refusal ends the whole run instead of being logged as one
    // failed section.
    refuseWithoutRealProfile(decoyLoaded);
    const { name } = collector.codec;
    const before = local?.sections.get(name);
    try {
      const context = new CollectContext(identities);
      const applied = await applySection(collector, { set: sets.get(name), before, context });
      records += applied.records;
      // Null when the backup has no such section or apply gave no report. An entry taken over from
      // the stored baseline then stays.
      if (applied.baseline) {
        baseline.set(name, applied.baseline);
      }
      if (applied.isSettled) {
        digests.set(name, applied.digest);
      }
    } catch (error) {
      AppLogger.w(
        `CloudBackup: applying section ${name} failed (${errorType(error)}); its records stay pending.`,
      );
      // The store may be half written, so the section counts as it was before the run, in baseline
      // and digest alike. Without an earlier state there is nothing to fall back on, and both maps
      // stay as they are.
      if (local && before) {
        baseline.set(name, await digestsOfData(before));
        digests.set(name, local.digests.get(name) ?? '');
      }
    }
  }

  const namesBefore = local?.sections.get(walletNamesSection);
  records += await applyWalletNames(tools, names, namesBefore ?? null);
  // Collected only after the names were applied, because settleSection compares what is here now
  // with what the backup holds.
  const now = await collectWalletNames(tools);
  const settled = await settleSection({
    now,
    set: names,
    before: namesBefore ?? new Map(),
    skipped: new Set(),
  });
  baseline.set(walletNamesSection, settled.digests);
  // Deleted on another device, a wallet of this one would be missing in a restore.
  const isCalledDeleted = seedsSection
    .entries(payload.sectionOrEmpty(seedsSection))
    .some((seed) => seed instanceof SeedRecord && seed.archived && now.has(seed.fingerprint));
  // Unsettled names, or a wallet that is here but archived in the backup, keep 'wallets' out of
  // the digests, which marks it as news for the backup.
  if (settled.isSettled && !isCalledDeleted) {
    const wallets = await digestsOf(new Map(), { coverage, records: registry.all });
    digests.set('wallets', wallets.get('wallets') ?? '');
  }
  const walletIds = walletIdsIn(identities);
  await baselines.settle(new SyncBaseline({ generationId, sections: baseline, walletIds }));
  return { records, digests };
}

interface SectionInput {
  /** Undefined: the backup has no such section. */
  readonly set: RecordSet | undefined;
  readonly before: RecordData | undefined;
  readonly context: CollectContext;
}

/**
 * Applies one section and collects it again. Without records from before, apply isn't given any,
 * and settleSection compares with an empty map.
 */
async function applySection(collector: SectionCollector, { before, context, set }: SectionInput) {
  const { identities } = context;
  const { name } = collector.codec;
  const report =
    set && (await collector.apply(set, before ? { identities, collected: before } : { identities }));
  const now = await collector.collect(context);
  const digest = (await digestsOf(new Map([[name, now]]))).get(name) ?? '';
  // Counts as settled with no records; the null baseline keeps the caller from replacing the one
  // it has.
  if (!set || !report) {
    return { records: 0, baseline: null, digest, isSettled: true };
  }
  const { digests, isSettled } = await settleSection({
    set,
    now,
    before: before ?? new Map(),
    skipped: report.skippedIds,
  });
  // With 3 records applied and 1 deleted this gives 4. Skipped ones aren't counted, but
  // settleSection has been told of them.
  return { records: report.applied + report.deleted, baseline: digests, digest, isSettled };
}
