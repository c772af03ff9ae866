/*
 * Checks that rows from several devices become one note per author; each row gets a device id of
 * its own, made from author and time.
 */
import { expect, test } from 'vitest';
import { groupCoHolderNotes } from './co_holder_notes';

const row = (author: string, note: string, updatedAt: number) => ({
  txHash: 'tx',
  deviceId: `${author}${updatedAt}`,
  author,
  note,
  updatedAt,
  deleted: note === '',
});

test('each person is there once with their newest note, and the newest comes first', () => {
  const notes = groupCoHolderNotes([
    row('Ann', 'on her phone', 1),
    row('Bob', 'rent', 3),
    row('Ann', 'on her laptop', 4),
    row('Ann', '', 5),
    row('', 'no name', 2),
    row('Eve', '', 6),
  ]);
  // Ann's deletion at 5 doesn't hide her note of 4, and Eve, who has only a deletion, is missing.
  expect(notes.map(({ author, note }) => [author, note])).toEqual([
    ['Ann', 'on her laptop'],
    ['Bob', 'rent'],
    ['', 'no name'],
  ]);
});
