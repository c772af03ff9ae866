/*
 * Checks the deposit note from both ends: its JSON against stored vectors, its sealing by opening
 * it with Node's own crypto, and the key parser against good and broken keys. The round trip uses
 * a freshly made RSA pair, so it depends on no stored secret.
 */
import { createDecipheriv, generateKeyPairSync, privateDecrypt } from 'node:crypto';
import { bytesToHex } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import vectors from '../../testing/swap_note.json';
import {
  type BridgeDepositPayload,
  depositPayloadJson,
  encryptBridgeEnvelope,
  parseRsaSpkiPublicKey,
} from './bridge_deposit_envelope';

const none = { destinationAsset: null, tronAccount: null, destinationAmount: null, exactQuote: null };

test.each(vectors.notes)('$what', ({ fields, text }) => {
  // The amounts go through `BigInt` because JSON has no such type; the other fields pass unchanged
  // over the nulls of `none`.
  const { amountUsdt, minDaiOut, ...texts } = fields;
  const amounts = { amountUsdt: BigInt(amountUsdt), minDaiOut: BigInt(minDaiOut) };
  expect(depositPayloadJson({ ...none, ...texts, ...amounts } as BridgeDepositPayload)).toBe(text);
});

test('only the bridge can open a note, and each is sealed anew', async () => {
  const { privateKey, publicKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
  const spki = publicKey.export({ type: 'spki', format: 'der' }).toString('base64');
  const text = '{"amountUsdt":"1"}'.padEnd(400);
  const envelopes = await Promise.all(
    [1, 2].map(() => encryptBridgeEnvelope(text, parseRsaSpkiPublicKey(spki))),
  );
  const [first = new Uint8Array(), second = new Uint8Array()] = envelopes;
  // 29 is 1 version byte, 12 of nonce and 16 of GCM tag; 256 is what a 2048-bit RSA key yields,
  // and 400 the padded text.
  expect([first.length, first[0]]).toEqual([29 + 256 + 400, 0x11]);
  expect(bytesToHex(first.subarray(1, 13))).not.toBe(bytesToHex(second.subarray(1, 13)));
  // The sealed AES key lies after version and nonce: 1 + 12 = 13, and 13 + 256 = 269.
  const key = privateDecrypt({ key: privateKey, oaepHash: 'sha256' }, first.subarray(13, 269));
  const decipher = createDecipheriv('aes-256-gcm', key, first.subarray(1, 13));
  decipher.setAuthTag(first.subarray(-16));
  expect(decipher.update(first.subarray(269, -16), undefined, 'utf8') + decipher.final('utf8')).toBe(text);
});

test.each(vectors.keys)('a public key: $what', ({ error, key }) => {
  const read = () => parseRsaSpkiPublicKey(key);
  if (error) {
    expect(read).toThrow(error.replace('…', ''));
  } else {
    expect(bytesToHex(read().modulus)).toBe(vectors.modulus);
    expect(bytesToHex(read().exponent)).toBe('010001');
  }
});
