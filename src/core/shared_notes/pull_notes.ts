import type { SharedNoteRow } from '../database/shared_notes_data_source';
import { AppLogger } from '../utils/logger';
import type { NotesPass } from './notes_pass';
import { NotesProtocol } from './notes_protocol';
import type { SharedNotesRecord } from './shared_notes_api';

const mostPages = 60;

/** Fetches what the others have written since the last time. True when at least one page came. */
export async function pullNotes(pass: NotesPass): Promise<boolean> {
  const { api, config, keys, walletId } = pass;
  let cursor = config.cursor(walletId);
  let hasMore = true;
  let pages = 0;
  while (hasMore && pages < mostPages && pass.isLive()) {
    const page = await api.pull(keys.bucketId, cursor);
    if (!pass.isLive()) {
      break;
    }
    pass.heed(page.outcome);
    // What wasn't stored comes again with the next pass, because the cursor stays.
    if (page.outcome !== 'ok' || !(await storePage(page.records, pass)) || !pass.isLive()) {
      break;
    }
    pages += 1;
    hasMore = page.hasMore && page.cursor > cursor;
    if (page.cursor > cursor) {
      cursor = page.cursor;
      await config.setCursor(walletId, cursor);
    }
  }
  return pages > 0;
}

/** False when the database refused them, or the wallet was closed meanwhile. */
async function storePage(records: readonly SharedNotesRecord[], pass: NotesPass): Promise<boolean> {
  const { deviceId, keys, store, walletId } = pass;
  const opened = await Promise.all(
    records.map(({ blob }) => NotesProtocol.decodeNoteRecord(keys.encKey, blob)),
  );
  const notes = opened.filter((note) => note !== null).filter((note) => note.deviceId !== deviceId);
  const txHashes = notes.map(({ txHash }) => txHash);
  const known = await store.updatedAtFor(txHashes, walletId);
  if (!pass.isLive()) {
    return false;
  }
  try {
    await store.upsertRemote(newerThan(known, notes), walletId);
    return true;
  } catch (error) {
    AppLogger.w(`Shared notes: could not cache a pulled page (${error})`);
    return false;
  }
}

/** The newest version of each note, unless it is known. */
function newerThan(known: ReadonlyMap<string, number>, notes: readonly SharedNoteRow[]): SharedNoteRow[] {
  const newest = new Map<string, SharedNoteRow>();
  for (const note of notes) {
    const key = `${note.txHash}|${note.deviceId}`;
    if (note.updatedAt > (newest.get(key)?.updatedAt ?? known.get(key) ?? 0)) {
      newest.set(key, note);
    }
  }
  return [...newest.values()];
}
