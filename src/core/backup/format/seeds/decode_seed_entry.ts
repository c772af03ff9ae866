/*
 * Turns the JSON of a phrase record into a `SeedRecord`, or into an `UnknownSeedRecord` that keeps
 * the JSON together with the reason. The checks from version to network each return their own
 * cause. After them the fields are read inside one `try`, where the helpers throw through `refuse`
 * and the `catch` turns that into an unknown record. So one unusable record doesn't keep a caller
 * from reading the others.
 */
import { FormatException } from '#/toolkit/format_exception';
import { CoinType } from '../../../coins/coin_type';
import { errorType } from '../../../utils/error_type';
import { isTime } from '../../../utils/is_time';
import type { JsonObject } from '../../../utils/json_object';
import { withoutControlCharacters } from '../../../utils/without_control_characters';
import { SeedRecordException } from '../backup_exceptions';
import { CoinBackupAdapter } from '../coins/coin_backup_adapter';
import { canonicalJson } from '../json/canonical_json';
import { isJsonMap } from '../json/is_json_map';
import { isJsonInteger, isSafeJsonInteger } from '../json/json_numbers';
import { backupNetwork, SeedRecord, seedRecordVersion } from './seed_record';
import { SeedSecret } from './seed_secret';
import { UnknownSeedRecord } from './unknown_seed_record';
import { isV1Fingerprint } from './wallet_fingerprint';

const longestName = 200;

export type SeedEntry = SeedRecord | UnknownSeedRecord;

/**
 * A record that this version can't use comes as an `UnknownSeedRecord`, whatever is wrong with it. Only one that doesn't
 * say which wallet it is throws a `SeedRecordException`.
 */
export function decodeSeedEntry(json: JsonObject): SeedEntry {
  const { coin: coinName, fingerprint, network, scheme, v } = json;
  // Comes first, as the other fields may mean something else in a later version. A `v` that is
  // missing or no integer ends here too.
  if (!isJsonInteger(v) || v > seedRecordVersion) {
    const detail = `record version ${shown(v)} is newer than v${seedRecordVersion}`;
    return new UnknownSeedRecord(json, detail, 'newerVersion');
  }
  const coin = typeof coinName === 'string' ? CoinType.byName(coinName)?.name : null;
  if (!coin) {
    return new UnknownSeedRecord(
      json,
      `coin "${shown(coinName)}" not supported by this build`,
      'unknownCoin',
    );
  }
  // Needs a known coin, so it has to come after that check. The only scheme read is the one that
  // the coin's adapter writes.
  if (scheme !== CoinBackupAdapter.forCoin(coin).writeScheme) {
    return new UnknownSeedRecord(
      json,
      `scheme "${shown(scheme)}" not supported for ${coin}`,
      'unknownScheme',
    );
  }
  // Looks at the form alone, not at whether the fingerprint belongs to this wallet.
  if (typeof fingerprint !== 'string' || !isV1Fingerprint(fingerprint)) {
    return new UnknownSeedRecord(json, 'fingerprint algorithm not recognised', 'unknownFingerprint');
  }
  if (network !== backupNetwork) {
    return new UnknownSeedRecord(
      json,
      `network "${shown(network)}" is not this build's ${coin} network`,
      'wrongNetwork',
    );
  }
  try {
    // Derivation, secret, address and name must be there. The rest has a fallback: a bad time
    // becomes 0, and a flag that isn't exactly true becomes false. What the constructor itself
    // throws ends in the same `catch`.
    return new SeedRecord({
      coin,
      scheme: String(scheme),
      fingerprint,
      derivation: objectIn(json, 'derivation'),
      secret: SeedSecret.fromJson(objectIn(json, 'secret')),
      expectedAddress: textIn(json, 'expectedAddress'),
      restoreHeight: optional(json, 'restoreHeight', isSafeJsonInteger),
      displayName: nameIn(json) || CoinType[coin].displayName,
      nameSetByUser: json.nameSetByUser === true,
      createdAtMs: isTime(json.createdAtMs) ? json.createdAtMs : 0,
      archived: json.archived === true,
      sourceWalletId: optional(json, 'sourceWalletId', (value) => typeof value === 'string'),
    });
  } catch (error) {
    // Only the messages of these two exceptions go into the detail. Of any other error just the
    // type is kept, as its message could quote something from the record.
    const isKnown = error instanceof SeedRecordException || error instanceof FormatException;
    return new UnknownSeedRecord(json, isKnown ? error.message : errorType(error));
  }
}

/**
 * Text goes in without quotes of its own, the rest as JSON. A missing value is shown as null,
 * because JSON has no undefined.
 */
function shown(value: unknown): string {
  return typeof value === 'string' ? value : canonicalJson(value ?? null);
}

function objectIn(json: JsonObject, name: string): JsonObject {
  const value = json[name];
  return isJsonMap(value) ? value : refuse(`${name} missing`);
}

function textIn(json: JsonObject, name: string): string {
  const value = json[name];
  // An empty text is as bad as a missing one.
  return typeof value === 'string' && value !== '' ? value : refuse(`${name} missing`);
}

/** For one line. A stranger's may be as long as the whole file, and no screen could be drawn with that. */
function nameIn(json: JsonObject): string {
  // The first cut, to 400 UTF-16 units, spares the clean-up a huge text. The second counts whole
  // characters: 200 emoji of two units each all fit. With one letter before them, the first cut
  // splits the last emoji, and the second drops the half that is left.
  const name = withoutControlCharacters(textIn(json, 'displayName').slice(0, 2 * longestName));
  return [...name].slice(0, longestName).join('');
}

function optional<T>(json: JsonObject, name: string, isWanted: (value: unknown) => value is T): T | null {
  // Missing and null both give null, but a wrong value isn't dropped silently: a `sourceWalletId`
  // of 1 makes the whole record unusable.
  const value = json[name] ?? null;
  return value === null || isWanted(value) ? value : refuse(`${name} malformed`);
}

/**
 * The `catch` in `decodeSeedEntry` knows this type, so the text given here becomes the detail of
 * the unknown record.
 */
function refuse(detail: string): never {
  throw new SeedRecordException(detail);
}
