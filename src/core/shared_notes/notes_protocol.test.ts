/*
 * Pins down the format in which devices exchange notes: derived keys, record ids, sealed blobs and
 * the rules a decoded record must meet. Fixed expected values guard what other versions of the app
 * rely on, so a failure there means that devices no longer understand each other. The remaining
 * tests seal a record or a raw text with the shared keys and look at what decoding returns, which
 * is null for anything unacceptable.
 */
import { base64, hex } from '@scure/base';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { sealAesGcm } from '../crypto/aes_gcm';
import type { SharedNoteRow } from '../database/shared_notes_data_source';
import type { NotesKeys } from './notes_keys';
import { NotesProtocol } from './notes_protocol';
import { sealedNote } from './testing/sealed_note';

const viewKey = sealedNote.secretViewKey;
const record: SharedNoteRow = {
  txHash: 'ab'.repeat(32),
  author: 'Ann',
  deviceId: '0123456789abcdef',
  note: 'rent',
  updatedAt: 1_700_000_000_000,
  deleted: false,
};

let keys: NotesKeys;
beforeAll(async () => {
  // deriveKeys returns null for a bad view key, hence the cast. The tests share these keys, so
  // none may wipe them.
  keys = (await NotesProtocol.deriveKeys(viewKey)) as NotesKeys;
});

/** Seals whatever another version, or somebody who holds the wallet and means harm, may write. */
async function sealText(text: string, size = 1024): Promise<string> {
  // The zeros behind the text are the padding that decoding strips again.
  const padded = new Uint8Array(size);
  padded.set(new TextEncoder().encode(text));
  const nonce = new Uint8Array(12).fill(7);
  const sealed = await sealAesGcm(padded, { key: keys.encKey, nonce, associatedData: new Uint8Array() });
  // The layout decodeNoteRecord expects: 12 bytes of nonce, then the ciphertext with its tag.
  return base64.encode(Uint8Array.of(...nonce, ...sealed));
}

test('devices that hold the same view key make the same of it', async () => {
  // Computed with another implementation of HKDF and HMAC.
  expect(hex.encode(keys.encKey)).toBe('c01723ec7a30abff98793db2df8191438e56cf8eb9572c5e57850a4a6395cd6c');
  expect(keys.bucketId).toBe('16446fde1bd6b6ff775cd68e9f137a24c8747550c3854e18d031e63af8178ad9');
  expect(keys.writeToken).toBe('dc778a03cd09eec8032ec7e30eab82d0fc18e1e5f7ac079dfaaf99caebbba8a8');
  expect(NotesProtocol.recordIdFor(keys.encKey, record.txHash, record.deviceId)).toBe(
    '7eacfb96d3a5e59591b0d247eccc363001d930ff4fbe09fa26092160445e3091',
  );
  // Spaces around the key and upper case make no difference. The texts below fail: empty, 63
  // digits, 65 digits and a letter that isn't hexadecimal.
  expect(await NotesProtocol.deriveKeys(` ${viewKey.toUpperCase()}\n`)).toEqual(keys);
  for (const text of ['', viewKey.slice(1), `${viewKey}0`, viewKey.replace('a', 'g')]) {
    expect(await NotesProtocol.deriveKeys(text)).toBeNull();
  }
  expect(`${keys}`).toBe('NotesKeys(redacted)');
});

test('other versions of the app open what this one seals, and the other way round', async () => {
  const { blob, nonce, record } = sealedNote;
  // Fixes the nonce of the next seal, without which the blob would differ on each run and couldn't
  // be compared.
  const random = vi.spyOn(crypto, 'getRandomValues').mockImplementationOnce((bytes) => {
    (bytes as Uint8Array).set(nonce);
    return bytes;
  });
  // Also runs when an expectation fails, so the replaced random source can't reach later tests.
  onTestFinished(() => random.mockRestore());
  expect(await NotesProtocol.encodeNoteRecord(keys.encKey, record)).toBe(blob);
  expect(await NotesProtocol.decodeNoteRecord(keys.encKey, blob)).toEqual(record);
});

test('a note comes back as it was written, and its length is hidden', async () => {
  const wide = '\u0001'.repeat(200); // Six characters each in JSON.
  const notes = [record, { ...record, note: wide }, { ...record, note: '', deleted: true }];
  const blobs = await Promise.all(notes.map((note) => NotesProtocol.encodeNoteRecord(keys.encKey, note)));
  // The usual size gives 12 + 1024 + 16 = 1052 bytes, which is 1404 characters in base64. The wide
  // note needs 1200 bytes for its text alone, so it takes the large size: 12 + 2016 + 16 = 2044
  // bytes, or 2728 characters.
  expect(blobs.map((blob) => blob.length)).toEqual([1404, 2728, 1404]);
  expect(await Promise.all(blobs.map((blob) => NotesProtocol.decodeNoteRecord(keys.encKey, blob)))).toEqual(
    notes,
  );
  // A new nonce for each seal makes the same record look different every time.
  expect(await NotesProtocol.encodeNoteRecord(keys.encKey, record)).not.toBe(blobs[0]);
});

test('what is too long is cut, and never in the middle of a character', async () => {
  // The emoji takes two UTF-16 units. In the name it doesn't fit whole and goes entirely; the note
  // has 202 units, and the cut at 200 falls between its two emojis.
  const long = { ...record, author: `${'a'.repeat(23)}🙂`, note: `${'n'.repeat(198)}🙂🙂` };
  const blob = await NotesProtocol.encodeNoteRecord(keys.encKey, long);
  expect(await NotesProtocol.decodeNoteRecord(keys.encKey, blob)).toEqual({
    ...record,
    author: 'a'.repeat(23),
    note: `${'n'.repeat(198)}🙂`,
  });
});

/**
 * A member set to undefined is left out by JSON.stringify, which is how the row with the missing
 * member works.
 */
const json = (changes: object) => JSON.stringify({ ...record, ...changes });

test.each([
  ['another kind', json({ kind: 'label' })],
  ['a hash in upper case', json({ txHash: 'AB'.repeat(32) })],
  ['another device id', json({ deviceId: '0123' })],
  ['a long name', json({ author: 'a'.repeat(25) })],
  ['a long note', json({ note: 'n'.repeat(201) })],
  ['no time', json({ updatedAt: 0 })],
  ['half a millisecond', json({ updatedAt: 1.5 })],
  ['a text for a flag', json({ deleted: 'false' })],
  ['a deletion with a note', json({ deleted: true })],
  ['a missing member', json({ note: undefined })],
  ['a list', '[]'],
  ['no JSON', 'rent'],
  ['nothing', ''],
])('%s is no note', async (_name, text) => {
  // The text is sealed with the right key, so it does decrypt, and the null comes from the checks
  // on its content.
  expect(await NotesProtocol.decodeNoteRecord(keys.encKey, await sealText(text))).toBeNull();
});

test('only a blob of the same wallet opens, and one that nobody touched', async () => {
  const open = (blob: string, key = keys.encKey) => NotesProtocol.decodeNoteRecord(key, blob);
  // A kind of null counts as no kind at all, so this is an ordinary note.
  const blob = await sealText(json({ kind: null }));
  expect(await open(blob)).toEqual(record);
  expect(await open(blob, new Uint8Array(32).fill(1))).toBeNull();
  // Byte 40 lies behind the nonce, within the ciphertext, so the tag no longer matches.
  expect(await open(base64.encode(base64.decode(blob).with(40, 0)))).toBeNull();
  expect(await open('not base64')).toBeNull();
  // One byte above the longest blob accepted, so it is turned away before decryption.
  expect(await open(await sealText(json({}), 2021))).toBeNull(); // 2,049 bytes
});

test('a wiped key seals nothing', async () => {
  // Derives keys of its own, because wipe overwrites the array in place and would spoil the shared
  // ones.
  const closed = (await NotesProtocol.deriveKeys(viewKey)) as NotesKeys;
  closed.wipe();
  const refusal = 'Notes key wiped; refusing to seal with it.';
  await expect(NotesProtocol.encodeNoteRecord(closed.encKey, record)).rejects.toThrow(refusal);
  // recordIdFor isn't async, so it throws directly where encodeNoteRecord rejects.
  expect(() => NotesProtocol.recordIdFor(closed.encKey, record.txHash, record.deviceId)).toThrow(refusal);
});
