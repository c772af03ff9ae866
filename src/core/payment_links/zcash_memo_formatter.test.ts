/*
 * Edits the memo field through the formatter and checks what stays at the limit of 512 bytes, with
 * characters of one, two and four bytes.
 */
import { expect, test } from 'vitest';
import { zcashMemoFormatter } from './zcash_memo_formatter';

const a = (count: number) => 'a'.repeat(count);

// In the third row the old text takes 503 bytes, so nine of the pasted letters fit and the tail
// stays whole.
test.each([
  ['typed at the end', a(512), a(513), a(512)],
  ['typed in the middle', `${a(500)}end of memo.`, `${a(500)}!end of memo.`, `${a(500)}end of memo.`],
  ['pasted in the middle', `${a(500)}end`, `${a(500)}bbbbbbbbbbbbend`, `${a(500)}bbbbbbbbbend`],
  ['of more than one byte', a(510), `${a(510)}éé`, `${a(510)}é`],
  ['another animal', `${a(508)}🦓`, `${a(508)}🦔🦔`, `${a(508)}🦔`],
  ['pasted over all', 'rent', 'é'.repeat(300), 'é'.repeat(256)],
  ['repeated', `${a(256)}${a(256)}`, a(600), a(512)],
])('%s', (_, before, typed, taken) => {
  expect(zcashMemoFormatter.formatEditUpdate(before, typed)).toBe(taken);
});
