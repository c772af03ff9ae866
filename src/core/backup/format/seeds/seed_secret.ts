import { FormatException } from '#/toolkit/format_exception';
import { Validators } from '../../../address/validators';
import { isJsonMap } from '../json/is_json_map';

/** A recovery phrase with the passphrase that belongs to it. */
export class SeedSecret {
  /** The words with single spaces between them. */
  readonly seed: string;

  constructor(
    seed: string,
    /** Empty for none. */
    readonly passphrase = '',
  ) {
    this.seed = Validators.seedWords(seed).join(' ');
  }

  /** Throws a `FormatException`, which doesn't quote it. */
  static fromJson(json: unknown): SeedSecret {
    const { seed, passphrase = null } = isJsonMap(json) ? json : {};
    if (typeof seed !== 'string' || seed.trim() === '') {
      throw new FormatException('secret.seed missing');
    }
    if (passphrase !== null && typeof passphrase !== 'string') {
      throw new FormatException('secret.passphrase malformed');
    }
    return new SeedSecret(seed, passphrase ?? '');
  }

  get wordCount(): number {
    return this.seed === '' ? 0 : this.seed.split(' ').length;
  }

  toJson() {
    return { seed: this.seed, passphrase: this.passphrase };
  }

  toString(): string {
    return `SeedSecret(redacted, ${this.wordCount} words${this.passphrase ? ', passphrase' : ''})`;
  }
}
