/*
 * Checks sealing and opening against one known vector in both directions, then opens it with a
 * single thing altered at a time and expects each attempt to fail.
 */
import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { openAesGcm, sealAesGcm } from './aes_gcm';

// Test case 16 of the cipher's specification.
const input = {
  key: hex.decode('feffe9928665731c6d6a8f9467308308feffe9928665731c6d6a8f9467308308'),
  nonce: hex.decode('cafebabefacedbaddecaf888'),
  associatedData: hex.decode('feedfacedeadbeeffeedfacedeadbeefabaddad2'),
};
const data = hex.decode(
  'd9313225f88406e5a55909c5aff5269a86a7a9531534f7da2e4c303d8a318a721c3c0c95956809532fcf0e2449a6b525b16aedf5aa0de657ba637b39',
);
/**
 * 76 bytes: 60 of ciphertext, as many as `data` has, then the tag of 16.
 */
const sealed = hex.decode(
  '522dc1f099567d07f47f37a32a84427d643a8cdcbfe5c0c97598a2bd2555d1aa8cb08e48590dbb3da7b08b1056828838c5f61e6393ba7a0abcc9f66276fc6ece0f4e1768cddf8853bb2d551b',
);

test('seals and opens', async () => {
  expect(await sealAesGcm(data, input)).toEqual(sealed);
  expect(await openAesGcm(sealed, input)).toEqual(data);
});

// `with` and `slice` copy, so `sealed` stays intact for the other cases. Its first byte is 0x52,
// so setting it to 0 is a real change; 8 bytes are fewer than the tag alone.
test.each([
  ['another key', sealed, { ...input, key: new Uint8Array(32) }],
  ['other associated data', sealed, { ...input, associatedData: new Uint8Array() }],
  ['a changed byte', sealed.with(0, 0), input],
  ['a lost end', sealed.slice(0, 8), input],
])('refuses %s', async (_name, bytes, other) => {
  await expect(openAesGcm(bytes, other)).rejects.toMatchObject({ name: 'OperationError' });
});
