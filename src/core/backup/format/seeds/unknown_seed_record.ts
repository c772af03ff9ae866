import type { JsonObject } from '../../../utils/json_object';
import { SeedRecordException } from '../backup_exceptions';

export type UnknownSeedCause =
  'newerVersion' | 'unknownCoin' | 'unknownScheme' | 'unknownFingerprint' | 'wrongNetwork' | 'malformed';

/** A phrase that this version can't use. It stays in the backup as it is, for those that can. */
export class UnknownSeedRecord {
  readonly fingerprint: string;
  readonly coin: string;

  /** Throws a `SeedRecordException` when nothing tells which wallet it is. */
  constructor(
    /** With the phrase in the clear. */
    readonly raw: JsonObject,
    readonly detail: string,
    readonly cause: UnknownSeedCause = 'malformed',
  ) {
    this.fingerprint = textIn(raw, 'fingerprint');
    this.coin = textIn(raw, 'coin');
  }

  toString(): string {
    return `UnknownSeedRecord(${this.coin}, ${this.fingerprint.slice(0, 12)}…, ${this.detail})`;
  }
}

function textIn(raw: JsonObject, name: string): string {
  const value = raw[name];
  if (typeof value !== 'string' || value === '') {
    throw new SeedRecordException(`${name} missing`);
  }
  return value;
}
