/*
 * Opens the bytes of a backup file with a password, or tells its date without one. The envelope is
 * decoded first, then the generation is opened with keys made from the password, and last the
 * payload is checked as a whole before anything is handed out. Faults of the format become
 * FileBackupException on the way, so callers can tell a wrong password, a damaged file and a file
 * for a newer app apart.
 */
import {
  BackupCryptoException,
  BackupFormatException,
  SectionRecordException,
  SeedRecordException,
  UnsupportedGenerationException,
} from '../format/backup_exceptions';
import { BackupPayload } from '../format/backup_payload';
import type { NewGenerationHeader } from '../format/generation/generation_header';
import { type OpenGeneration, openGeneration } from '../format/generation/open_generation';
import { seedsSection } from '../format/sections/seeds_section';
import { FileBackupEnvelope } from './file_backup_envelope';
import { FileBackupException } from './file_backup_exception';
import { fileBackupKeyset } from './file_backup_keyset';
import type { FileBackupInfo } from './file_backup_results';
import { fileBackupSections } from './file_backup_sections';
import { type PayloadPieces, toPieces } from './payload_pieces';

export interface FileBackupOpenRequest {
  readonly bytes: Uint8Array;
  readonly password: string;
}

/** Of a file whose records are all sound. */
export interface FileBackupOpened {
  readonly header: NewGenerationHeader;
  readonly pieces: PayloadPieces;
}

/** Throws a `FileBackupException` for a file or a password that is no good. */
export async function openFileBackup({ bytes, password }: FileBackupOpenRequest): Promise<FileBackupOpened> {
  const envelope = await FileBackupEnvelope.decode(bytes);
  const opened = await openWith(envelope, password);
  try {
    // The header is copied into a plain object. The await inside the try makes sure that the
    // pieces are finished before the opened generation is disposed of.
    return { header: { ...opened.header }, pieces: toPieces(await soundPayloadOf(opened)) };
  } finally {
    opened.dispose();
  }
}

/** What a file says without its password. */
export async function inspectFileBackup(bytes: Uint8Array): Promise<FileBackupInfo> {
  const { generation } = await FileBackupEnvelope.decode(bytes);
  // Needs only the header, so no keys are made from a password here.
  return { createdAtMs: generation.header.createdAtMs };
}

async function openWith({ generation, kdf }: FileBackupEnvelope, password: string): Promise<OpenGeneration> {
  const keyset = fileBackupKeyset(kdf, password, generation.header);
  try {
    return await openGeneration(generation, keyset);
  } catch (error) {
    // A crypto error at this stage is taken for a wrong password, the one thing that the user can
    // correct.
    throw error instanceof BackupCryptoException
      ? new FileBackupException('wrongPassword', 'data key did not unwrap')
      : formatFault(error);
  } finally {
    // The keys are needed only for opening, so they are destroyed after success as well as after
    // an error.
    keyset.destroy();
  }
}

async function soundPayloadOf(opened: OpenGeneration): Promise<BackupPayload> {
  try {
    const payload = await BackupPayload.fromOpenGeneration(opened, fileBackupSections);
    // Gathers all blocking sections into one message: a section notes of version 3 reads as "notes
    // v3".
    const blocking = payload.blockedBy.map(({ name, schemaVersion }) => `${name} v${schemaVersion}`);
    if (blocking.length > 0) {
      throw new FileBackupException('needsNewerApp', `required section(s) ${blocking.join(', ')}`);
    }
    payload.validate(fileBackupSections);
    // The result is not used. The seeds are read here for the errors alone, so that a bad record
    // fails the opening and not a restore that is half done.
    seedsSection.entries(payload.sectionOrEmpty(seedsSection));
    return payload;
  } catch (error) {
    throw formatFault(error);
  }
}

/**
 * Returns the error for the caller to throw. What it doesn't recognise comes back unchanged.
 */
function formatFault(error: unknown): unknown {
  if (error instanceof UnsupportedGenerationException) {
    return new FileBackupException('needsNewerApp', error.message);
  }
  if (error instanceof BackupFormatException || error instanceof SectionRecordException) {
    return new FileBackupException('damaged', error.message);
  }
  return error instanceof SeedRecordException
    ? new FileBackupException('damaged', `seeds: ${error.message}`)
    : error;
}
