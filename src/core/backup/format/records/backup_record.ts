import type { JsonObject } from '../../../utils/json_object';
import { MalformedGenerationException } from '../backup_exceptions';
import { canonicalJson } from '../json/canonical_json';
import { isJsonMap } from '../json/is_json_map';
import { RecordVersion } from './record_version';

/** One contact, one note, one phrase; or a tombstone, which tells other devices that it was deleted. */
export class BackupRecord {
  constructor(
    /** Within its section. */
    readonly id: string,
    readonly version: RecordVersion,
    /** Null for a tombstone. */
    readonly data: JsonObject | null,
  ) {
    if (id === '') {
      throw new RangeError('record id must not be empty');
    }
  }

  static fromJson(json: JsonObject): BackupRecord {
    const { id, deleted, data } = json;
    if (typeof id !== 'string' || id === '') {
      throw new MalformedGenerationException('record.id missing');
    }
    const version = RecordVersion.fromJson(json);
    if (deleted === true) {
      return new BackupRecord(id, version, null);
    }
    if (!isJsonMap(data)) {
      throw new MalformedGenerationException(`record "${id}" has no data`);
    }
    return new BackupRecord(id, version, data);
  }

  toJson(): JsonObject {
    const { id, data } = this;
    const { lamport, device } = this.version;
    return data ? { id, lamport, device, data } : { id, lamport, device, deleted: true };
  }

  /** Whether it holds the same content, whoever wrote it. */
  holds(data: JsonObject): boolean {
    return this.data !== null && (this.data === data || canonicalJson(this.data) === canonicalJson(data));
  }

  /** Whether it takes the place of the other when backups are merged. Every device decides alike. */
  replaces(other: BackupRecord): boolean {
    const order = this.version.compareTo(other.version);
    return order > 0 || (order === 0 && canonicalJson(this.toJson()) > canonicalJson(other.toJson()));
  }

  toString(): string {
    return `BackupRecord(${this.id} v${this.version}${this.data ? '' : ' tombstone'})`;
  }
}
