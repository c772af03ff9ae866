import { token } from '#/toolkit/locator';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { BackupPayload } from '../format/backup_payload';
import { RecordSet } from '../format/records/record_set';
import type { RecordVersion } from '../format/records/record_version';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import { type AppStores, appCollectors } from './app_collectors';
import { CollectContext } from './collect_context';
import type { ImportReport } from './import_report';
import type { SectionCollector } from './section_collector';

interface AdditiveImport {
  readonly payload: BackupPayload;
  readonly identities: WalletIdentityMap;
  /** What this device has already stays as it is. */
  readonly keepLocal: boolean;
}

export interface AdditiveReport {
  /** By section; without those that had nothing to apply. */
  readonly reports: ReadonlyMap<string, ImportReport>;
  /** The sections that could not be written: whoever restores has to hear that they are missing. */
  readonly failed: readonly string[];
}

/** The app's data in backups, section by section and never two at once. */
export class CollectorSet {
  readonly collectors: readonly SectionCollector[];

  constructor(collectors: readonly SectionCollector[]) {
    if (new Set(collectors.map(({ codec }) => codec.name)).size < collectors.length) {
      throw new RangeError('duplicate collector for a section');
    }
    this.collectors = [...collectors];
  }

  static fromStores(stores: AppStores): CollectorSet {
    return new CollectorSet(appCollectors(stores));
  }

  /** The payload as this device would write it now. Sections without a collector stay as they are. */
  async advanceAll(
    payload: BackupPayload,
    context: CollectContext,
    version: RecordVersion,
  ): Promise<BackupPayload> {
    let next = payload;
    for (const collector of this.collectors) {
      const { codec } = collector;
      const set = await collector.advance(next.sectionOrEmpty(codec), context, version);
      next = next.withSection(codec.name, set);
    }
    return next;
  }

  /** The oldest writer that carries on all of the payload. */
  minWriterBuildFor(payload: BackupPayload): number {
    const isKeptByFirstWriters = this.collectors.every((collector) =>
      payload.sectionOrEmpty(collector.codec).live.every((record) => collector.keptByWriterBuild1(record)),
    );
    return isKeptByFirstWriters ? 1 : 2;
  }

  /** Adds what the payload holds and deletes nothing. A section that fails doesn't keep the others back. */
  async applyAdditively({ identities, keepLocal, payload }: AdditiveImport): Promise<AdditiveReport> {
    const reports = new Map<string, ImportReport>();
    const failed: string[] = [];
    for (const collector of this.collectors) {
      const { name } = collector.codec;
      const set = payload.sections.get(name);
      if (!set) {
        continue;
      }
      try {
        const own = keepLocal ? await idsHeldBy(collector, identities) : new Set<string>();
        const offered = set.live.filter(({ id }) => !own.has(id));
        if (offered.length > 0) {
          const report = await collector.apply(new RecordSet(set.schemaVersion, offered), { identities });
          reports.set(name, report);
        }
      } catch (error) {
        AppLogger.w(`BackupFile: applying section ${name} failed (${errorType(error)}); skipped.`);
        failed.push(name);
      }
    }
    return { reports, failed };
  }
}

export const collectorSetToken = token<CollectorSet>('CollectorSet');

async function idsHeldBy(
  collector: SectionCollector,
  identities: WalletIdentityMap,
): Promise<ReadonlySet<string>> {
  const context = new CollectContext(identities);
  const collected = await collector.collect(context);
  return new Set([...collected.keys(), ...context.refusedIn(collector.codec.name)]);
}
