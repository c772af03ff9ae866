/*
 * Seals the sections with keys made from the password and encodes them as a file. The bytes are
 * then decoded, opened and compared with the input before they are returned. The keys are
 * destroyed at the end in every case, while the plaintexts stay untouched: wiping them is up to
 * the caller.
 */
import { constantTimeEquals } from '../../crypto/constant_time_equals';
import { type SecureRandom, secureRandom } from '../../crypto/secure_random';
import { GenerationHeader, type NewGenerationHeader } from '../format/generation/generation_header';
import { openGeneration } from '../format/generation/open_generation';
import { sealGeneration } from '../format/generation/seal_generation';
import { FileBackupEnvelope } from './file_backup_envelope';
import type { FileBackupKdf } from './file_backup_kdf';
import { fileBackupKeyset } from './file_backup_keyset';

export interface FileBackupSealRequest {
  readonly password: string;
  readonly kdf: FileBackupKdf;
  readonly header: NewGenerationHeader;
  /** By name, in the clear. */
  readonly sections: ReadonlyMap<string, Uint8Array>;
}

/** Gives the whole file, after it was opened again: a backup that can't be read would be found out too late. */
export async function sealFileBackup(
  { header: fields, kdf, password, sections: plaintexts }: FileBackupSealRequest,
  random: SecureRandom = secureRandom,
): Promise<Uint8Array> {
  const header = new GenerationHeader(fields);
  const keyset = fileBackupKeyset(kdf, password, header);
  try {
    const generation = await sealGeneration({ header, keyset, plaintexts }, random);
    const bytes = await new FileBackupEnvelope(kdf, generation).encode();
    // Starts from the encoded bytes and not from the generation in memory, so that faults of the
    // encoding and files over the size limit are found as well.
    const readBack = await FileBackupEnvelope.decode(bytes);
    const opened = await openGeneration(readBack.generation, keyset);
    try {
      for (const [name, plaintext] of plaintexts) {
        const found = opened.sections.get(name);
        // A section that is missing fails like one that differs. The message gives its name but
        // none of its content.
        if (!found || !constantTimeEquals(found, plaintext)) {
          throw new Error(`backup file read-back differs in section "${name}"`);
        }
      }
    } finally {
      opened.dispose();
    }
    return bytes;
  } finally {
    keyset.destroy();
  }
}
