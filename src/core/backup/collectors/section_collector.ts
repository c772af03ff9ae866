import { FormatException } from '#/toolkit/format_exception';
import { letPageDraw } from '#/toolkit/let_page_draw';
import { errorType } from '../../utils/error_type';
import { isTime } from '../../utils/is_time';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import type { BackupRecord } from '../format/records/backup_record';
import type { LiveRecord, RecordData, RecordSet } from '../format/records/record_set';
import type { RecordVersion } from '../format/records/record_version';
import type { SectionCodec } from '../format/sections/section_codec';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import { CollectContext } from './collect_context';
import type { ImportContext } from './import_context';
import type { ImportReport } from './import_report';
import { ImportTally } from './import_tally';
import { sameData } from './same_data';
import type { Steps } from './steps';

/** Much longer than anything that people type. */
const longestText = 10_000;

export interface RecordChanges {
  readonly written: readonly LiveRecord[];
  /** The ids of what the store holds and the user deleted elsewhere. */
  readonly deleted: readonly string[];
}

/** Answers what has to change in a store that holds these records. */
export type RecordEdit = (held: RecordData) => Steps<RecordChanges>;

/** Stands between one store of the app and its section of the backup. */
export abstract class SectionCollector {
  abstract readonly codec: SectionCodec;
  /** Hears that a backup has changed the store. */
  onRestored: () => void = () => {};

  /**
   * All that the store holds, as records. Fails when it can't be read, since what is missing counts as deleted: with a
   * `FormatException` when that won't pass by itself.
   */
  protected abstract read(context: CollectContext): Promise<RecordData>;

  /** Reads the store, and makes the changes that `edit` answers before anybody else changes it. */
  protected abstract change(context: CollectContext, edit: RecordEdit): Promise<void>;

  /** Why this device can't take the record. Null: it can. */
  protected refusal(_record: LiveRecord, _held: RecordData, _identities: WalletIdentityMap): string | null {
    return null;
  }

  /** Whether the store needs no change for the record. */
  protected isSettled(record: LiveRecord, held: JsonObject | null, _identities: WalletIdentityMap): boolean {
    return sameData(record.data, held);
  }

  /** Whether a record that is missing here was deleted here. It isn't when its wallet is elsewhere. */
  protected isOurs(_record: BackupRecord, _identities: WalletIdentityMap): boolean {
    return true;
  }

  /** Whether the first versions of the app carry the record on when they write a backup. */
  keptByWriterBuild1(_record: LiveRecord): boolean {
    return true;
  }

  /** What this device has for the section. A record that the section can't hold is left out, and `owns` spares it. */
  async collect(context: CollectContext): Promise<RecordData> {
    const { name } = this.codec;
    const accepted = new Map<string, JsonObject>();
    const refused = new Set<string>();
    for (const [id, data] of await this.#readUndamaged(context)) {
      if (id !== '' && this.codec.accepts(id, data)) {
        accepted.set(id, data);
      } else {
        refused.add(id);
      }
      await letPageDraw();
    }
    if (refused.size > 0) {
      AppLogger.w(`Backup: ${refused.size} record(s) of section ${name} can't be backed up; left out.`);
    }
    context.noteRefused(name, refused);
    return accepted;
  }

  /** Whether a record that `collect` didn't answer with this context may become a tombstone. */
  owns(record: BackupRecord, context: CollectContext): boolean {
    const { name } = this.codec;
    return (
      !context.damaged.has(name) &&
      !context.refusedIn(name).has(record.id) &&
      this.isOurs(record, context.identities)
    );
  }

  /** Writes the records into the store, and deletes there what the user deleted elsewhere. */
  async apply(set: RecordSet, { collected, identities }: ImportContext): Promise<ImportReport> {
    const tally = new ImportTally();
    const edit = function* (this: SectionCollector, held: RecordData): Steps<RecordChanges> {
      const kept = collected ? yield* this.#newsSince(collected, held, tally) : new Set<string>();
      return yield* this.#changesFor(set, { held, identities, kept, tally });
    };
    await this.change(new CollectContext(identities), edit.bind(this));
    if (tally.applied + tally.deleted > 0) {
      this.onRestored();
    }
    await letPageDraw();
    return tally.toReport();
  }

  /** The next state of the section. Throws a `SectionRecordException` for a record that breaks its rules. */
  async advance(current: RecordSet, context: CollectContext, version: RecordVersion): Promise<RecordSet> {
    const next = current.advance(await this.collect(context), version, (record) =>
      this.owns(record, context),
    );
    this.codec.validateAll(next);
    return next;
  }

  /** Nothing from a damaged store: it must not keep all others out of the backup. */
  async #readUndamaged(context: CollectContext): Promise<RecordData> {
    try {
      return await this.read(context);
    } catch (error) {
      if (!(error instanceof FormatException)) {
        throw error;
      }
      const { name } = this.codec;
      AppLogger.w(`Backup: section ${name} can't be read (${errorType(error)}); left out.`);
      context.damaged.add(name);
      return new Map();
    }
  }

  /** The ids of what is no longer as it was collected, or never could be. Nobody has a copy of it. */
  *#newsSince(
    collected: RecordData,
    held: RecordData,
    { changedIds }: ImportTally,
  ): Steps<ReadonlySet<string>> {
    const news = new Set<string>();
    for (const id of new Set([...collected.keys(), ...held.keys()])) {
      const data = held.get(id) ?? null;
      if (!sameData(data, collected.get(id) ?? null)) {
        news.add(id);
        if (data === null || this.codec.accepts(id, data)) {
          changedIds.add(id);
        }
      }
      yield;
    }
    return news;
  }

  *#changesFor(set: RecordSet, { held, identities, kept, tally }: Comparison): Steps<RecordChanges> {
    const now = new Map(held);
    // First what goes: a contact that was deleted and added anew would count as its own twin.
    const deleted = set.tombstones.map(({ id }) => id).filter((id) => !kept.has(id) && now.delete(id));
    const written: LiveRecord[] = [];
    for (const record of set.live) {
      const { data, id } = record;
      yield;
      if (kept.has(id)) {
        continue;
      }
      const refusal = faultIn(data) ?? this.refusal(record, now, identities);
      if (refusal !== null) {
        tally.skip(id, refusal);
      } else if (!this.isSettled(record, now.get(id) ?? null, identities)) {
        now.set(id, data);
        written.push(record);
      }
    }
    tally.applied += written.length;
    tally.deleted += deleted.length;
    return { written, deleted };
  }
}

/** What no screen of the app makes, and would keep one from being drawn. */
function faultIn(data: JsonObject): string | null {
  const fields = Object.entries(data);
  if (fields.some(([name, value]) => name.endsWith('AtMs') && !isTime(value))) {
    return 'time out of range';
  }
  return fields.some(([, value]) => typeof value === 'string' && value.length > longestText)
    ? 'text too long'
    : null;
}

interface Comparison {
  readonly held: RecordData;
  readonly identities: WalletIdentityMap;
  /** What stays as it is here, whatever the records say. */
  readonly kept: ReadonlySet<string>;
  readonly tally: ImportTally;
}
