/*
 * Encrypts the sections of a new generation under a data key drawn for it alone, and wraps that
 * key with the keyset. The header must be final by then, since it is sealed into each section.
 * `openGeneration` is the way back.
 */
import { letPageDraw } from '#/toolkit/let_page_draw';
import type { SecureRandom } from '../../../crypto/secure_random';
import type { AccountKeyset } from '../account_keyset';
import { keyLength, nonceLength } from '../backup_crypto';
import type { GenerationHeader } from './generation_header';
import { SealedGeneration } from './sealed_generation';
import { type SealedSection, SectionCipher } from './section_cipher';

interface SealInput {
  readonly header: GenerationHeader;
  /** The one that the header names. */
  readonly keyset: AccountKeyset;
  /** One for each section of the header. They stay the caller's, who wipes them. */
  readonly plaintexts: ReadonlyMap<string, Uint8Array>;
}

export async function sealGeneration(
  { header, keyset, plaintexts }: SealInput,
  random: SecureRandom,
): Promise<SealedGeneration> {
  if (header.keysetId !== keyset.keysetId) {
    throw new RangeError('header.keysetId does not match the supplied keyset');
  }
  const parts = header.sections.flatMap(({ name }) => {
    const plaintext = plaintexts.get(name);
    return plaintext ? [{ name, plaintext }] : [];
  });
  // Names are unique in the header, so both equalities together mean the same set. For a header of
  // a and b, the plaintexts a and c give one part instead of two, and a, b and c give two parts
  // for three plaintexts.
  if (parts.length !== header.sections.length || parts.length !== plaintexts.size) {
    throw new RangeError('header sections and plaintext sections differ');
  }
  const dataKey = random(keyLength);
  try {
    const wrappedDataKey = await keyset.wrapDataKey(dataKey, header.generationId, random);
    const cipher = new SectionCipher(header, dataKey);
    const sections = new Map<string, SealedSection>();
    for (const { name, plaintext } of parts) {
      // Each section gets a nonce of its own, drawn in the header's order after the wrapping;
      // another order of draws changes what the same random bytes give.
      sections.set(name, await cipher.seal(name, plaintext, random(nonceLength)));
      await letPageDraw();
    }
    return new SealedGeneration(header, wrappedDataKey, sections);
  } finally {
    // Wipes the key on failure too, but after the last section, as the cipher works with this very
    // array.
    dataKey.fill(0);
  }
}
