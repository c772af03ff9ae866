/*
 * Runs record sets through shared cases: a merge has to give one text whatever the order or
 * grouping of the sets, and `advance` may touch just what differs from the data held now.
 */
import { expect, test } from 'vitest';
import { isJsonMap } from '../json/is_json_map';
import { parseBackupJson } from '../json/parse_backup_json';
import { advance, merges } from '../testing/merge.json';
import { setOf, textOf } from '../testing/record_sets';
import type { RecordData } from './record_set';
import { RecordSet } from './record_set';
import { RecordVersion } from './record_version';

test.each(merges)('merges: $what', ({ merged, sets }) => {
  const read = sets.map(setOf);
  expect(textOf(RecordSet.merge(read))).toBe(merged);
  expect(textOf(RecordSet.merge(read.toReversed()))).toBe(merged);
  // Two at a time from the end: sets A, B and C are merged as C with B, then that with A.
  expect(textOf(read.reduceRight((one, other) => RecordSet.merge([one, other])))).toBe(merged);
});

test('only what changed gets a new version, and what is gone a tombstone', () => {
  const current = parseBackupJson(advance.current);
  const data = new Map(Object.entries(isJsonMap(current) ? current : {})) as RecordData;
  const version = new RecordVersion(4, 'dev');
  // Ids in `notOwned` keep their record though `current` lacks them.
  const next = setOf(advance.set).advance(data, version, ({ id }) => !advance.notOwned.includes(id));
  expect(textOf(next)).toBe(advance.result);
});

test('sets of two schemas are not merged', () => {
  expect(() => RecordSet.merge([new RecordSet(1), new RecordSet(2)])).toThrow(
    'cannot merge schema v2 into v1',
  );
  expect(() => RecordSet.merge([])).toThrow('nothing to merge');
});
