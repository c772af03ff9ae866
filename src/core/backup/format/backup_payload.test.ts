/*
 * Runs the operations of `BackupPayload` and the removal of wallets on small record sets. The
 * merge cases come from a vector file, and `payloadOf` turns both the tips and the expected result
 * of each into payloads; the other tests build theirs by hand.
 */
import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { BackupPayload, type OpaqueSection } from './backup_payload';
import { RecordSet } from './records/record_set';
import { recordBelongsToWallet, removedWalletsOf, withoutWallets } from './removed_wallets';
import { contactsSection } from './sections/contacts_section';
import { cloudSections } from './sections/section_registry';
import { belongsToWallet, payloads } from './testing/merge.json';
import { setOf, textOf } from './testing/record_sets';

interface UnreadCase {
  readonly schemaVersion: number;
  readonly required: boolean;
  readonly bytes: string;
}

interface PayloadCase {
  readonly sections: Readonly<Record<string, string | undefined>>;
  readonly opaque: Readonly<Record<string, UnreadCase | undefined>>;
}

interface MergeCase {
  readonly what: string;
  readonly tips: readonly (PayloadCase & { readonly generationId: string; readonly lamport: number })[];
  readonly merged: PayloadCase;
  readonly blockedBy: readonly string[];
}

function payloadOf({ opaque, sections }: PayloadCase): BackupPayload {
  const read = Object.entries(sections).map(([name, text = '']) => [name, setOf(text)] as const);
  const unread = Object.entries(opaque).map(([name, section]) => {
    // The type lets an entry be undefined; such a case fails under the section's name.
    const { bytes, ...descriptor } = section ?? expect.fail(name);
    // The case gives the name only as the key, but the descriptor needs it too.
    const opaqueSection: OpaqueSection = { descriptor: { name, ...descriptor }, bytes: hex.decode(bytes) };
    return [name, opaqueSection] as const;
  });
  return new BackupPayload(new Map(read), new Map(unread));
}

test.each<MergeCase>(payloads)('$what', async ({ blockedBy, merged, tips }) => {
  // A tip carries `generationId` and `lamport` itself, so it serves as its own header.
  const read = tips.map((tip) => ({ header: tip, payload: payloadOf(tip) }));
  // `merge` sorts the tips before it picks the newest, so the order they are given in must not
  // show in the result.
  for (const order of [read, read.toReversed()]) {
    const { blockedBy: blocking, opaque, sections } = await BackupPayload.merge(order);
    const texts = [...sections].map(([name, set]) => [name, textOf(set)]);
    expect(Object.fromEntries(texts)).toEqual(merged.sections);
    expect(opaque).toEqual(payloadOf(merged).opaque);
    expect(blocking.map(({ name }) => name)).toEqual(blockedBy);
  }
});

test('an unread section is never replaced', async () => {
  const descriptor = { name: 'contacts', schemaVersion: 2, required: false };
  const unread = new BackupPayload(
    new Map(),
    new Map([['contacts', { descriptor, bytes: new Uint8Array(3) }]]),
  );
  // The payload holds `contacts` unread, so `withSection` answers the same payload and the empty
  // set is dropped.
  const { descriptors, plaintexts } = await unread.withSection('contacts', new RecordSet(1)).toSealable();
  // The unread section takes the place of the registry's own `contacts`: 22 empty sections and
  // this one, not 24.
  expect(descriptors).toHaveLength(23);
  expect(descriptors).toContainEqual(descriptor);
  // Whoever seals the plaintexts wipes them afterwards. They are copies, so writing over one must
  // not reach the payload.
  plaintexts.get('contacts')?.fill(1);
  expect(unread.opaque.get('contacts')?.bytes).toEqual(new Uint8Array(3));
});

test('a removed wallet leaves no trace but the note of its removal', () => {
  const { ids, wallet } = belongsToWallet;
  // `ids` says for each record id whether it belongs to the wallet; the data plays no part, so it
  // stays empty.
  const records = Object.keys(ids).map((id) => ({ id, lamport: 1, device: 'a', data: {} }));
  const set = RecordSet.fromJson({ schemaVersion: 1, records });
  // Both sections get the same records: the notes lose those of the wallet, while the list of
  // removals keeps all of them.
  const payload = new BackupPayload(
    new Map([
      ['tx_notes', set],
      ['removed_seeds', set],
    ]),
  );
  const without = withoutWallets(payload, new Set([wallet]));
  const kept = Object.entries(ids).filter(([, belongs]) => !belongs);
  expect([...(without.sections.get('tx_notes')?.records.keys() ?? [])]).toEqual(kept.map(([id]) => id));
  expect(removedWalletsOf(without)).toEqual(new Set(Object.keys(ids)));
  // With nothing to remove, the very same object comes back, not an equal one.
  expect(withoutWallets(payload, new Set())).toBe(payload);
  // What stands behind the bar doesn't make a record the wallet's: `abc` has no claim to `|abc`.
  expect(recordBelongsToWallet('|abc', new Set(['', 'abc']))).toBe(false);
});

test('a payload is judged by the rules of its sections', () => {
  // The record has no name, yet building the payload doesn't throw: records are judged only by
  // `validate`.
  const bad = new BackupPayload(
    new Map([
      ['contacts', setOf('{"schemaVersion":1,"records":[{"id":"c","lamport":1,"device":"a","data":{}}]}')],
    ]),
  );
  expect(() => bad.validate()).toThrow('SectionRecordException(contacts/c): name must be a non-empty string');
  // With an empty registry, a section that was read has no rules to be judged by, and that throws
  // instead of passing unchecked.
  expect(() => bad.validate(new Map())).toThrow('no codec for decoded section "contacts"');
  expect(cloudSections.get('contacts')).toBe(contactsSection);
});
