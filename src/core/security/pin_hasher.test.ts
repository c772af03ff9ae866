/*
 * Runs real key derivations to check that a record matches its own PIN, that malformed records
 * match nothing, and that prepared work is used once at most. Each new record draws one salt, so
 * counting calls of the random source tells how many hashes were started.
 */
import { expect, test, vi } from 'vitest';
import { secureRandom } from '../crypto/secure_random';
import { PinHasher } from './pin_hasher';

// Made by another implementation: PIN 123456, salt 00…0f, 1000 rounds.
const foreignRecord = 'pbkdf2$1000$AAECAwQFBgcICQoLDA0ODw==$bjhJERvo0wcGNCIGZuk8Vdv9dekj8001cWgFRkwKfq8=';

test('a record opens with its PIN only', async () => {
  const hasher = new PinHasher();
  const record = await hasher.hash('123456');
  expect(record).toMatch(/^pbkdf2\$100000\$[\w+/]{22}==\$[\w+/]{43}=$/);
  expect(await hasher.verify('123456', record)).toBe(true);
  expect(await hasher.verify('123457', record)).toBe(false);
  expect(await hasher.hash('123456')).not.toBe(record);
});

// The record names 1000 rounds while new ones get 100000. Deriving with the current constant would
// give another key, and older records would stop matching.
test("a check uses the record's own count", async () => {
  expect(await new PinHasher().verify('123456', foreignRecord)).toBe(true);
});

test('no PIN matches the record of an empty slot, which looks like any other', async () => {
  const record = PinHasher.unmatchableRecord(secureRandom);
  expect(record).toMatch(/^pbkdf2\$100000\$[\w+/]{22}==\$[\w+/]{43}=$/);
  expect(await new PinHasher().verify('', record)).toBe(false);
});

// Most faults already fail the record pattern: `bg==` is shorter than 24 characters, and
// 4000000000 has ten digits where seven are allowed. The key without its padding still fits the
// pattern, so that row depends on the decoding to reject it.
test.each([
  ['no key, which every PIN would match', 'pbkdf2$100000$AAECAwQFBgcICQoLDA0ODw==$'],
  ['the first byte of its key, which one PIN in 256 would match', foreignRecord.replace(/[^$]+$/, 'bg==')],
  ['no salt', foreignRecord.replace(/\$AA.*==/, '$')],
  ['no rounds', foreignRecord.replace('1000', '0')],
  ['rounds for hours', foreignRecord.replace('1000', '4000000000')],
  ['a fifth part', `${foreignRecord}$`],
  ['another name', foreignRecord.replace('pbkdf2', 'PBKDF2')],
  ['a key that is not base64', foreignRecord.replace(/=$/, '')],
  ['nothing', ''],
])('a record with %s matches nothing', async (_fault, record) => {
  expect(await new PinHasher().verify('123456', record)).toBe(false);
});

test('work done ahead serves the next hash of the same PIN, once', async () => {
  const random = vi.fn(secureRandom);
  const hasher = new PinHasher(random);
  hasher.prepare('123456');
  const record = await hasher.hash('123456');
  expect(random).toHaveBeenCalledTimes(1);
  expect(await hasher.verify('123456', record)).toBe(true);
  // The first `hash` used up the prepared record, so this one draws a second salt and differs.
  expect(await hasher.hash('123456')).not.toBe(record);

  hasher.prepare('123456');
  expect(await hasher.verify('654321', await hasher.hash('654321'))).toBe(true);
  // Two salts from above, one for the second `prepare`, and one for 654321, which can't use work
  // prepared for another PIN. `verify` draws none.
  expect(random).toHaveBeenCalledTimes(4);
});
