/*
 * Digests records one after the other and awaits `letPageDraw` after each, so that a large set
 * doesn't block the page throughout.
 */
import { letPageDraw } from '#/toolkit/let_page_draw';
import type { RecordData } from '../format/records/record_set';
import { type RecordDigests, SyncBaseline } from './sync_baseline';

export async function digestsOfData(records: RecordData): Promise<RecordDigests> {
  const digests = new Map<string, string>();
  for (const [id, data] of records) {
    digests.set(id, SyncBaseline.digestOf(data));
    await letPageDraw();
  }
  return digests;
}
