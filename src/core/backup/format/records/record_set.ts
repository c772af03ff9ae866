import type { JsonObject } from '../../../utils/json_object';
import { MalformedGenerationException } from '../backup_exceptions';
import { isJsonMap } from '../json/is_json_map';
import { isSafeJsonInteger } from '../json/json_numbers';
import { BackupRecord } from './backup_record';
import type { RecordVersion } from './record_version';

export interface LiveRecord extends BackupRecord {
  readonly data: JsonObject;
}

/** What a device holds now: the data of each record by its id. */
export type RecordData = ReadonlyMap<string, JsonObject>;

/** The content of one section. It never changes: each operation answers a new set. */
export class RecordSet {
  /** By id. */
  readonly records: ReadonlyMap<string, BackupRecord>;

  constructor(
    readonly schemaVersion: number,
    records: Iterable<BackupRecord> = [],
  ) {
    if (schemaVersion < 1) {
      throw new RangeError('schemaVersion must be >= 1');
    }
    const byId = new Map<string, BackupRecord>();
    for (const record of records) {
      if (byId.has(record.id)) {
        throw new RangeError('duplicate record ids');
      }
      byId.set(record.id, record);
    }
    this.records = byId;
  }

  /** Throws a `MalformedGenerationException` for what is no set of records. */
  static fromJson({ schemaVersion, records }: JsonObject): RecordSet {
    if (!isSafeJsonInteger(schemaVersion)) {
      throw new MalformedGenerationException('section.schemaVersion missing');
    }
    if (!Array.isArray(records)) {
      throw new MalformedGenerationException('section.records missing');
    }
    const read = records.map((record) => {
      if (!isJsonMap(record)) {
        throw new MalformedGenerationException('record is not an object');
      }
      return BackupRecord.fromJson(record);
    });
    try {
      return new RecordSet(schemaVersion, read);
    } catch (error) {
      throw error instanceof RangeError ? new MalformedGenerationException(error.message) : error;
    }
  }

  /** Record by record the newest one, in whichever order the sets are given. */
  static merge(sets: readonly RecordSet[]): RecordSet {
    const [first] = sets;
    if (!first) {
      throw new RangeError('nothing to merge');
    }
    const merged = new Map<string, BackupRecord>();
    for (const { schemaVersion, records } of sets) {
      if (schemaVersion !== first.schemaVersion) {
        throw new RangeError(`cannot merge schema v${schemaVersion} into v${first.schemaVersion}`);
      }
      for (const [id, record] of records) {
        const taken = merged.get(id);
        if (!taken || record.replaces(taken)) {
          merged.set(id, record);
        }
      }
    }
    return new RecordSet(first.schemaVersion, merged.values());
  }

  get live(): LiveRecord[] {
    return [...this.records.values()].filter(isLive);
  }

  get tombstones(): BackupRecord[] {
    return [...this.records.values()].filter((record) => !isLive(record));
  }

  /**
   * The set that the device would write now: what is new or changed takes the version, what is gone becomes a tombstone.
   * Records for which `ownsRecord` says no stay as they are when the device doesn't hold them.
   */
  advance(
    current: RecordData,
    version: RecordVersion,
    ownsRecord: (record: BackupRecord) => boolean = () => true,
  ): RecordSet {
    const held = [...current].map(([id, data]) => {
      const record = this.records.get(id);
      return record?.holds(data) ? record : new BackupRecord(id, version, data);
    });
    const gone = [...this.records.values()]
      .filter(({ id }) => !current.has(id))
      .map((record) =>
        record.data && ownsRecord(record) ? new BackupRecord(record.id, version, null) : record,
      );
    return new RecordSet(this.schemaVersion, [...held, ...gone]);
  }

  /** These take the places of those with the same ids. */
  with(records: readonly BackupRecord[]): RecordSet {
    const byId = new Map([...this.records, ...records.map((record) => [record.id, record] as const)]);
    return new RecordSet(this.schemaVersion, byId.values());
  }

  /** Without a trace: no tombstone is left of what the test refuses. */
  filter(keeps: (record: BackupRecord) => boolean): RecordSet {
    return new RecordSet(this.schemaVersion, [...this.records.values()].filter(keeps));
  }

  toJson(): JsonObject {
    const ids = [...this.records.keys()].sort();
    return { schemaVersion: this.schemaVersion, records: ids.map((id) => this.records.get(id)?.toJson()) };
  }

  toString(): string {
    const { schemaVersion, live, tombstones } = this;
    return `RecordSet(v${schemaVersion}, ${live.length} live, ${tombstones.length} tombstones)`;
  }
}

function isLive(record: BackupRecord): record is LiveRecord {
  return record.data !== null;
}
