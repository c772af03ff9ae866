import { letPageDraw } from '#/toolkit/let_page_draw';
import { BackupPayload } from '../format/backup_payload';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import { RecordSet } from '../format/records/record_set';
import { fileBackupSections } from './file_backup_sections';

const recordsInPiece = 1_000;

/**
 * A payload on its way from a worker: the texts of each section, by its name, in the clear. They are short, because each is
 * read in one go on the thread that draws.
 */
export type PayloadPieces = ReadonlyMap<string, readonly Uint8Array[]>;

/** Without the sections that this version can't read. */
export function toPieces({ sections }: BackupPayload): PayloadPieces {
  const pieces = new Map<string, Uint8Array[]>();
  for (const [name, { records, schemaVersion }] of sections) {
    const all = [...records.values()];
    const texts: Uint8Array[] = [];
    for (let at = 0; at < all.length; at += recordsInPiece) {
      const piece = new RecordSet(schemaVersion, all.slice(at, at + recordsInPiece));
      texts.push(canonicalJsonBytes(piece.toJson()));
    }
    pieces.set(name, texts);
  }
  return pieces;
}

/** Wipes them. */
export async function fromPieces(pieces: PayloadPieces): Promise<BackupPayload> {
  let payload = BackupPayload.empty;
  for (const codec of fileBackupSections.values()) {
    const records = [];
    for (const text of pieces.get(codec.name) ?? []) {
      records.push(...codec.decode(text).records.values());
      text.fill(0);
      await letPageDraw();
    }
    payload = payload.withSection(codec.name, new RecordSet(codec.schemaVersion, records));
  }
  return payload;
}
