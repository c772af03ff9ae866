/*
 * Makes, checks and converts the scrypt parameters of a backup file. A file brings its own
 * parameters, and they set the time and memory that each password costs, so `fromJson` returns
 * only those that `FileBackupKdfPolicy.accepts` lets through.
 */
import { base64 } from '@scure/base';
import type { SecureRandom } from '../../crypto/secure_random';
import type { JsonObject } from '../../utils/json_object';
import { isJsonMap } from '../format/json/is_json_map';
import { isJsonInteger } from '../format/json/json_numbers';
import { FileBackupException } from './file_backup_exception';

/** How a file's key is made from its password: the numbers of scrypt. */
export interface FileBackupKdf {
  /** The cost. */
  readonly n: number;
  /** The size of a block. */
  readonly r: number;
  /** How often the cost is paid. */
  readonly p: number;
  readonly salt: Uint8Array;
}

/** For new files, and what a file may ask of this device. */
export const FileBackupKdfPolicy = {
  defaultLogN: 16,
  r: 8,
  defaultP: 1,
  saltLength: 32,
  minLogN: 14,
  maxLogN: 17,
  maxP: 4,
  maxLogWork: 18,
  minSaltLength: 16,
  maxSaltLength: 64,

  // Scrypt needs about 128 * n * r bytes: with r = 8 that is 64 MiB for n = 2^16 and 128 MiB for
  // the largest n, 2^17. The limit on n * p bounds the time: p may go up to 4 at 2^16, but only to
  // 2 at 2^17.
  accepts({ n, p, r, salt }: FileBackupKdf): boolean {
    const { maxLogN, maxLogWork, maxP, maxSaltLength, minLogN, minSaltLength } = FileBackupKdfPolicy;
    // Whole only for a power of two, which scrypt requires: 65536 gives 16, while 65537 is
    // refused. So are 0 and negative numbers, which give -Infinity and NaN.
    const logN = Math.log2(n);
    return (
      Number.isInteger(logN) &&
      isWithin(logN, minLogN, maxLogN) &&
      r === FileBackupKdfPolicy.r &&
      isWithin(p, 1, maxP) &&
      n * p <= 2 ** maxLogWork &&
      isWithin(salt.length, minSaltLength, maxSaltLength)
    );
  },

  newKdf(random: SecureRandom): FileBackupKdf {
    const { defaultLogN, defaultP: p, r, saltLength } = FileBackupKdfPolicy;
    return { n: 2 ** defaultLogN, r, p, salt: random(saltLength) };
  },
} as const;

/**
 * Shares its name with the interface, so one import brings both the type and its conversions.
 */
export const FileBackupKdf = {
  toJson: ({ n, p, r, salt }: FileBackupKdf): JsonObject => ({
    name: 'scrypt',
    n,
    r,
    p,
    salt: base64.encode(salt),
  }),

  /** Throws a `FileBackupException` also for one that asks too little or too much. */
  fromJson(json: unknown): FileBackupKdf {
    if (!isJsonMap(json)) {
      throw damaged('kdf missing');
    }
    if (typeof json.name !== 'string') {
      throw damaged('kdf name missing');
    }
    // Comes before the numbers, since another function may have other fields.
    if (json.name !== 'scrypt') {
      throw new FileBackupException('needsNewerApp', `kdf "${json.name}"`);
    }
    const { n, p, r, salt: saltText } = json;
    if (!isJsonInteger(n) || !isJsonInteger(r) || !isJsonInteger(p) || typeof saltText !== 'string') {
      throw damaged('kdf fields');
    }
    const kdf = { n: Number(n), r: Number(r), p: Number(p), salt: saltIn(saltText) };
    // Well-formed numbers outside the limits, such as n = 2^18, count as `needsNewerApp` and not
    // as damage.
    if (!FileBackupKdfPolicy.accepts(kdf)) {
      const asked = `n=${n} r=${r} p=${p} salt=${kdf.salt.length}B`;
      throw new FileBackupException('needsNewerApp', `kdf ${asked} outside what this app reads`);
    }
    return kdf;
  },
};

function saltIn(text: string): Uint8Array {
  try {
    return base64.decode(text);
  } catch {
    throw damaged('kdf salt');
  }
}

function damaged(detail: string): FileBackupException {
  return new FileBackupException('damaged', detail);
}

/**
 * Both ends are included.
 */
function isWithin(value: number, least: number, most: number): boolean {
  return value >= least && value <= most;
}
