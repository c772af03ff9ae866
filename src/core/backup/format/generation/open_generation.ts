import { letPageDraw } from '#/toolkit/let_page_draw';
import type { AccountKeyset } from '../account_keyset';
import { CorruptSectionException, KeysetMismatchException } from '../backup_exceptions';
import type { GenerationHeader } from './generation_header';
import type { SealedGeneration } from './sealed_generation';
import { SectionCipher } from './section_cipher';

/** The sections in the clear, phrases among them. Whoever holds it disposes of it once they are decoded. */
export class OpenGeneration {
  constructor(
    readonly header: GenerationHeader,
    /** By name. */
    readonly sections: ReadonlyMap<string, Uint8Array>,
  ) {}

  dispose(): void {
    for (const plaintext of this.sections.values()) {
      plaintext.fill(0);
    }
  }
}

/**
 * Opens all or nothing. Throws a `BackupFormatException` for a damaged generation, and a `BackupCryptoException` when its
 * data key is damaged, or the keyset has the right id but another key.
 */
export async function openGeneration(
  { header, wrappedDataKey, sections }: SealedGeneration,
  keyset: AccountKeyset,
): Promise<OpenGeneration> {
  header.checkReadable();
  if (header.keysetId !== keyset.keysetId) {
    throw new KeysetMismatchException(
      `generation wrapped by keyset ${header.keysetId}, supplied ${keyset.keysetId}`,
    );
  }
  const dataKey = await keyset.unwrapDataKey(wrappedDataKey, header.generationId);
  const plaintexts = new Map<string, Uint8Array>();
  const opened = new OpenGeneration(header, plaintexts);
  try {
    const cipher = new SectionCipher(header, dataKey);
    for (const { name } of header.sections) {
      const sealed = sections.get(name);
      if (!sealed) {
        throw new CorruptSectionException(name, 'declared but missing');
      }
      plaintexts.set(name, await cipher.open(name, sealed));
      await letPageDraw();
    }
    return opened;
  } catch (error) {
    opened.dispose();
    throw error;
  } finally {
    dataKey.fill(0);
  }
}
