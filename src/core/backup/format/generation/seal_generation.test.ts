/*
 * Seals the sections of a stored vector with fixed random bytes, so that the result can be
 * compared with a known digest, then opens them again. The further tests take the opened sections
 * through `BackupPayload` and back, and check what sealing and opening refuse.
 */
import { expect, test } from 'vitest';
import { AccountKeyset } from '../account_keyset';
import { BackupPayload } from '../backup_payload';
import { canonicalJson } from '../json/canonical_json';
import { parseBackupJson } from '../json/parse_backup_json';
import { drawnFrom } from '../testing/drawn_from';
import vector from '../testing/generation.json';
import { utf8Bytes } from '../utf8_bytes';
import { GenerationHeader } from './generation_header';
import { openGeneration } from './open_generation';
import { sealGeneration } from './seal_generation';
import { SealedGeneration } from './sealed_generation';

const keyset = AccountKeyset.fromStorageJson(parseBackupJson(vector.keyset));
const header = new GenerationHeader(vector.header);
const plaintexts = new Map(Object.entries(vector.sections).map(([name, text]) => [name, utf8Bytes(text)]));
/**
 * Starts a new source of the same random bytes on each call, so every test gets the same
 * generation however many were sealed before.
 */
const seal = () => sealGeneration({ header, keyset, plaintexts }, drawnFrom(vector.random));

test('the same keys, texts and random bytes always give the same generation', async () => {
  const sealed = await seal();
  expect(new TextDecoder().decode(header.aadBytes())).toBe(vector.headerText);
  expect(await sealed.digestHex()).toBe(vector.sha256);
  // Goes through the bytes and back, which tests `encode` and `decode` along with the cipher.
  const opened = await openGeneration(SealedGeneration.decode(await sealed.encode()), keyset);
  expect(opened.sections).toEqual(plaintexts);
});

test('what was published is published again with nothing lost', async () => {
  const opened = await openGeneration(await seal(), keyset);
  const payload = await BackupPayload.fromOpenGeneration(opened);
  // Wipes the opened bytes before the payload is written, so the test would fail if the payload
  // still leaned on them.
  opened.dispose();
  const written = await payload.toSealable();
  expect(
    canonicalJson(new GenerationHeader({ ...header, sections: written.descriptors }).toJson().sections),
  ).toBe(vector.writtenBack);
  const texts = [...written.plaintexts].map(([name, bytes]) => [name, new TextDecoder().decode(bytes)]);
  for (const [name = '', text] of texts) {
    // A section that the payload writes but the vector doesn't have is expected to hold the
    // vector's `emptySection`.
    expect(text).toBe(new Map(Object.entries(vector.sections)).get(name) ?? vector.emptySection);
  }
});

test('another keyset, and other sections than the header lists, are refused', async () => {
  // Has the same key under another id, so the comparison of the ids is what must refuse it.
  const other = AccountKeyset.fromStorageJson({ ...keyset.toStorageJson(), keysetId: 'ks_other' });
  const sealing = (change: object) =>
    sealGeneration({ header, keyset, plaintexts, ...change }, drawnFrom(vector.random));
  await expect(sealing({ keyset: other })).rejects.toThrow('does not match the supplied keyset');
  await expect(sealing({ plaintexts: new Map([['seeds', new Uint8Array()]]) })).rejects.toThrow(
    'header sections and plaintext sections differ',
  );
  await expect(openGeneration(await seal(), other)).rejects.toThrow(
    'generation wrapped by keyset ks_HNL5gcTiIMjqbpFH, supplied ks_other',
  );
});
