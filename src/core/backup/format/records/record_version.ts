import type { JsonObject } from '../../../utils/json_object';
import { MalformedGenerationException } from '../backup_exceptions';
import { isSafeJsonInteger } from '../json/json_numbers';

/** Which generation changed a record last. */
export class RecordVersion {
  constructor(
    readonly lamport: number,
    /** The pseudonym of the device that wrote it. */
    readonly device: string,
  ) {}

  static fromJson({ lamport, device }: JsonObject): RecordVersion {
    if (!isSafeJsonInteger(lamport) || lamport < 0) {
      throw new MalformedGenerationException('record.lamport missing');
    }
    if (typeof device !== 'string' || device === '') {
      throw new MalformedGenerationException('record.device missing');
    }
    return new RecordVersion(lamport, device);
  }

  /** Above 0 when this is the newer one. Two devices that wrote at once have the same order everywhere. */
  compareTo(other: RecordVersion): number {
    if (this.lamport !== other.lamport) {
      return this.lamport - other.lamport;
    }
    return this.device === other.device ? 0 : this.device > other.device ? 1 : -1;
  }

  toString(): string {
    return `${this.lamport}@${this.device}`;
  }
}
