/*
 * Turns test text into record sets and back. Placeholders such as "<zano>" are filled in before
 * parsing, and a set that isn't there becomes the canonical JSON of null.
 */
import { canonicalJson } from '../json/canonical_json';
import { isJsonMap } from '../json/is_json_map';
import { parseBackupJson } from '../json/parse_backup_json';
import { RecordSet } from '../records/record_set';
import { withSeeds } from './seed_texts';

/** Reads a section's text. */
export function setOf(text: string): RecordSet {
  const json = parseBackupJson(withSeeds(text));
  if (!isJsonMap(json)) {
    throw new RangeError('no record set');
  }
  return RecordSet.fromJson(json);
}

export const textOf = (set: RecordSet | undefined): string => canonicalJson(set?.toJson() ?? null);
