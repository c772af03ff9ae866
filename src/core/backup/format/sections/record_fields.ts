/*
 * Checks the fields of one record and throws at the first one that breaks a rule.
 * `SectionCodec.validate` makes an instance for each record, calls `allowOnly` if the section
 * lists its fields, then hands the instance to the section's `check`. Failures go through
 * `refuse`, whose exception carries the section and the record id, and `accepts` relies on that
 * type to tell a bad record from any other error.
 */
import type { JsonObject } from '../../../utils/json_object';
import { SectionRecordException } from '../backup_exceptions';
import { isJsonInteger } from '../json/json_numbers';
import { scopedId } from '../records/scoped_id';
import { isV1Fingerprint } from '../seeds/wallet_fingerprint';

/**
 * Checks one record against the rules of its section. Other versions of the app have the same rules: a stricter one
 * would make good backups useless, and a new field makes ours useless to them.
 */
export class RecordFields {
  readonly #section: string;

  constructor(
    section: string,
    readonly id: string,
    readonly data: JsonObject,
  ) {
    this.#section = section;
  }

  refuse(detail: string): never {
    throw new SectionRecordException(this.#section, this.id, detail);
  }

  allowOnly(names: readonly string[]): void {
    const stranger = Object.keys(this.data).find((name) => !names.includes(name));
    if (stranger !== undefined) {
      this.refuse(`unexpected field "${stranger}"`);
    }
  }

  /**
   * With `allowEmpty` the text may be '', but a missing field or null is still refused.
   */
  requireString(name: string, { allowEmpty = false } = {}): string {
    const value = this.data[name];
    return typeof value === 'string' && (allowEmpty || value !== '')
      ? value
      : this.refuse(`${name} must be a non-empty string`);
  }

  /**
   * A missing field counts as null and passes, and so does ''.
   */
  optionalString(name: string): void {
    const value = this.data[name] ?? null;
    if (value !== null && typeof value !== 'string') {
      this.refuse(`${name} must be a string`);
    }
  }

  requireInt(name: string): void {
    if (!this.isCount(name)) {
      this.refuse(`${name} must be an int >= 0`);
    }
  }

  /**
   * Zero counts. A number that JSON holds as a double doesn't, even when it is whole, such as
   * `jsonDouble(5)`.
   */
  isCount(name: string): boolean {
    const value = this.data[name];
    return isJsonInteger(value) && value >= 0;
  }

  requireBool(name: string): void {
    if (typeof this.data[name] !== 'boolean') {
      this.refuse(`${name} must be a bool`);
    }
  }

  requireOneOf(name: string, allowed: readonly string[]): void {
    // `requireString` goes first, so a missing field is reported as no string and not as a wrong
    // choice.
    if (!allowed.includes(this.requireString(name))) {
      this.refuse(`${name} must be one of ${allowed.join('/')}`);
    }
  }

  requireBigIntString(name: string): void {
    // A sign, hex digits after 0x and white space at both ends are fine: ' -0x1F ' passes, '1.5'
    // doesn't.
    if (!/^\s*[+-]?(?:\d+|0x[\da-f]+)\s*$/i.test(this.requireString(name))) {
      this.refuse(`${name} must be a decimal integer string`);
    }
  }

  /** The field "wallet". */
  requireFingerprint(): string {
    const wallet = this.requireString('wallet');
    return isV1Fingerprint(wallet) ? wallet : this.refuse('wallet must be a wallet fingerprint');
  }

  requireScopedId(wallet: string, key: string): void {
    if (this.id !== scopedId(wallet, key)) {
      this.refuse('record id must be <wallet>|<key>');
    }
  }

  /** For sections that have one record for each wallet. */
  requireWalletAsId(): void {
    if (this.requireFingerprint() !== this.id) {
      this.refuse('record id must be the wallet fingerprint');
    }
  }

  has(name: string): boolean {
    // Only null and a missing field count as absent: '', 0 and false are there.
    return (this.data[name] ?? null) !== null;
  }
}
