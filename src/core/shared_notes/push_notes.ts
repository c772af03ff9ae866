/*
 * Empties a wallet's queue of waiting edits batch by batch: take, seal, push, then clear what was
 * accepted. The pass supplies keys, stores and API, and is asked after the waits whether the work
 * still counts. Any outcome but ok ends the run and leaves the edits queued.
 */
import { delay } from '#/toolkit/timers';
import type { DirtyNoteRow } from '../database/shared_notes_data_source';
import { AppLogger } from '../utils/logger';
import type { NotesPass } from './notes_pass';
import { NotesProtocol } from './notes_protocol';
import type { SharedNotesRecord } from './shared_notes_api';

export interface PushPace {
  readonly mostBatches: number;
  /** Between two batches. */
  readonly gapMs: number;
}

/** Sends the edits that wait, the oldest first. One that the server didn't take keeps waiting. */
export async function pushNotes(pass: NotesPass, { mostBatches, gapMs }: PushPace): Promise<void> {
  const { api, config, keys, store, walletId } = pass;
  for (let batches = 0; batches < mostBatches; batches += 1) {
    const edits = await store.takeDirty(walletId);
    if (edits.length === 0) {
      return;
    }
    // The queue is read before the pause, so an empty one ends the run without waiting.
    if (batches > 0) {
      await delay(gapMs);
    }
    if (!pass.isLive()) {
      return;
    }
    // The highest time is saved before the push, so it is on record even if the answer gets lost.
    const [records] = await Promise.all([
      Promise.all(edits.map((edit) => sealed(edit, pass))),
      config.raiseLastSent(walletId, Math.max(...edits.map(({ updatedAt }) => updatedAt))),
    ]);
    if (!pass.isLive()) {
      return;
    }
    const outcome = await api.push(keys.bucketId, records, keys.writeToken);
    if (!pass.isLive()) {
      return;
    }
    pass.heed(outcome);
    if (outcome !== 'ok') {
      return;
    }
    await Promise.all(edits.map((edit) => clear(edit, pass)));
  }
}

async function sealed(edit: DirtyNoteRow, pass: NotesPass): Promise<SharedNotesRecord> {
  const { config, deviceId, keys, walletId } = pass;
  const record = { ...edit, deviceId, author: config.author(walletId) };
  return {
    recordId: NotesProtocol.recordIdFor(keys.encKey, edit.txHash, deviceId),
    blob: await NotesProtocol.encodeNoteRecord(keys.encKey, record),
  };
}

async function clear({ txHash, updatedAt }: DirtyNoteRow, { store, walletId }: NotesPass): Promise<void> {
  try {
    // Handing over the updatedAt that was sent keeps an edit made during the push in the queue.
    await store.clearDirtyIfUnchanged({ txHash, updatedAt, walletId });
  } catch (error) {
    AppLogger.w(`Shared notes: could not clear a queued edit (${error})`);
  }
}
