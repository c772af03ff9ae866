import { FormatException } from '#/toolkit/format_exception';
import type { JsonObject } from '../../../utils/json_object';
import {
  MalformedGenerationException,
  SectionRecordException,
  UnsupportedGenerationException,
} from '../backup_exceptions';
import { canonicalJsonBytes } from '../json/canonical_json';
import { decodeJsonBytes } from '../json/decode_json_bytes';
import { isJsonMap } from '../json/is_json_map';
import { RecordSet } from '../records/record_set';
import { RecordFields } from './record_fields';

/** What a record of the section may hold. */
interface RecordRules {
  /** Null: any. Never add one: older versions would call the whole backup damaged. What is new gets a section of its own. */
  readonly fields: readonly string[] | null;
  readonly check: (record: RecordFields) => void;
}

/** Knows one section: how it is written, and what its records hold. */
export class SectionCodec {
  readonly schemaVersion = 1;
  /** Whether a reader that can't read the section must leave the whole backup alone. */
  readonly required: boolean = false;
  readonly #rules: RecordRules;

  constructor(
    readonly name: string,
    rules: RecordRules,
  ) {
    this.#rules = rules;
  }

  /** Doesn't look at what the records hold. Throws a `BackupFormatException` for what is no section. */
  decode(bytes: Uint8Array): RecordSet {
    const json = this.#jsonIn(bytes);
    if (!isJsonMap(json)) {
      throw new MalformedGenerationException(`section "${this.name}" is not an object`);
    }
    const set = RecordSet.fromJson(json);
    if (set.schemaVersion > this.schemaVersion) {
      throw new UnsupportedGenerationException(set.schemaVersion);
    }
    return set;
  }

  /** Throws a `SectionRecordException` for a record that breaks the rules. */
  encode(set: RecordSet): Uint8Array {
    if (set.schemaVersion !== this.schemaVersion) {
      throw new RangeError(`section "${this.name}": encode expects schema v${this.schemaVersion}`);
    }
    this.validateAll(set);
    return canonicalJsonBytes(set.toJson());
  }

  /** Throws a `SectionRecordException`. */
  validate(recordId: string, data: JsonObject): void {
    const record = new RecordFields(this.name, recordId, data);
    if (this.#rules.fields) {
      record.allowOnly(this.#rules.fields);
    }
    this.#rules.check(record);
  }

  validateAll(set: RecordSet): void {
    for (const { id, data } of set.live) {
      this.validate(id, data);
    }
  }

  /** For records of this device: one that the section can't hold must not keep all others out of the backup. */
  accepts(recordId: string, data: JsonObject): boolean {
    try {
      this.validate(recordId, data);
      return true;
    } catch (error) {
      if (error instanceof SectionRecordException) {
        return false;
      }
      throw error;
    }
  }

  #jsonIn(bytes: Uint8Array): unknown {
    try {
      return decodeJsonBytes(bytes);
    } catch (error) {
      throw error instanceof FormatException
        ? new MalformedGenerationException(`section "${this.name}" is not JSON`)
        : error;
    }
  }
}
