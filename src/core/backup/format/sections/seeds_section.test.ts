/*
 * Tests how the sections of phrases, decoys and removed wallets move from one record set to the
 * next, mostly by comparing whole sets as text with the merge samples. The cases share the
 * starting sets `current` and `marks` and one `version`, so a step must return its result and
 * leave the set it was given alone.
 */
import { expect, test } from 'vitest';
import { RecordSet } from '../records/record_set';
import { RecordVersion } from '../records/record_version';
import { wallets } from '../testing/merge.json';
import { setOf, textOf } from '../testing/record_sets';
import { seedRecord, withSeeds } from '../testing/seed_texts';
import { removedSeedsSection } from './removed_seeds_section';
import { decoySeedsSection, seedsSection } from './seeds_section';

const version = new RecordVersion(4, 'dev');
const current = setOf(wallets.current);

test.each(wallets.seeds)('phrases without $removed', ({ captured, removed: gone, result }) => {
  const next = seedsSection.advance(current, captured.map(seedRecord), version, {
    removed: new Set(gone),
  });
  expect(textOf(next)).toBe(withSeeds(result));
  // `encode` throws if there is a tombstone, so this also shows that a removed wallet left none
  // behind.
  expect(new TextDecoder().decode(seedsSection.encode(next))).toBe(withSeeds(result));
});

// A purge ignores the records of the case, but its removals still get their tombstones.
test.each(wallets.decoys)('decoys, purged: $purge', ({ purge, records, removals, result }) => {
  const changes = { records: records.map(seedRecord), removals: new Set(removals), purge };
  expect(textOf(decoySeedsSection.advance(current, changes, version))).toBe(withSeeds(result));
});

test('a deleted decoy stays deleted when a backup arrives late that has it', () => {
  const decoy = seedRecord('<zano>');
  const none: ReadonlySet<string> = new Set();
  const add = { records: [decoy], removals: none, purge: false };
  const remove = { records: [], removals: new Set([decoy.fingerprint]), purge: false };
  const empty = new RecordSet(1);
  const late = decoySeedsSection.advance(empty, add, new RecordVersion(3, 'dev'));
  const deleted = decoySeedsSection.advance(empty, remove, new RecordVersion(2, 'dev'));
  // The late backup has the decoy live at version 3. From the empty set, the removal must write a
  // tombstone for a decoy it has never seen. From the other, it must raise the tombstone from
  // version 2 to 4, as 2 would lose to 3 and the decoy would come back.
  for (const held of [empty, deleted]) {
    const next = decoySeedsSection.advance(held, remove, new RecordVersion(4, 'dev'));
    expect(RecordSet.merge([next, late]).live).toEqual([]);
  }
});

test('a tombstone among the phrases is never written', () => {
  // Calls `advance` of the set itself, which leaves tombstones for what is gone.
  // `seedsSection.advance` would have filtered out those of the wallets named as removed.
  const emptied = current.advance(new Map(), version);
  expect(() => seedsSection.encode(emptied)).toThrow('must not contain tombstones');
  expect(seedsSection.entries(current).map(({ coin }) => coin)).toEqual(['zano', 'ethereum']);
});

const { removed } = wallets;
const marks = setOf(removed.current);

test.each(removed.adding)('$wallet is removed', ({ result, wallet }) => {
  expect(textOf(removedSeedsSection.adding(marks, wallet, version, removed.removedAtMs))).toBe(result);
});

test('removed wallets come back', () => {
  const { result } = removed.readmitting;
  const back = new Set(removed.readmitting.wallets);
  const next = removedSeedsSection.readmitting(marks, back, version);
  expect(textOf(next)).toBe(result);
  expect(removedSeedsSection.fingerprints(next).size).toBe(0);
  // The second call finds only tombstones, so it must return the same object and not an equal
  // copy.
  expect(removedSeedsSection.readmitting(next, back, version)).toBe(next);
});
