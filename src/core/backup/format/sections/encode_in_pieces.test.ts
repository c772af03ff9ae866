/*
 * Compares encoding in pieces with encoding at once, byte for byte, around the piece size of 500.
 */
import { expect, test } from 'vitest';
import { RecordSet } from '../records/record_set';
import { RecordVersion } from '../records/record_version';
import { contactsSection } from './contacts_section';
import { encodeInPieces } from './encode_in_pieces';

// 500 still goes in one piece, 501 leaves a last piece of one record, and 1,700 makes four.
test.each([0, 500, 501, 1_700])('%i records give the same bytes in pieces', async (count) => {
  const contacts = Array.from({ length: count }, (_, index) => {
    const data = {
      name: `Zoë ${index}`,
      address: 'a',
      alias: '',
      coin: 'zano',
      createdAtMs: 1,
      updatedAtMs: 1,
    };
    // 7 shares no factor with these counts, so the ids are distinct but out of order.
    return [`id ${(index * 7) % count}`, data] as const;
  });
  const set = new RecordSet(1).advance(new Map(contacts), new RecordVersion(1, 'dev'));
  expect(await encodeInPieces(contactsSection, set)).toEqual(contactsSection.encode(set));
});
