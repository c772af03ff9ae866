import { letPageDraw } from '#/toolkit/let_page_draw';
import { sameData } from '../collectors/same_data';
import type { RecordData, RecordSet } from '../format/records/record_set';
import { type RecordDigests, SyncBaseline } from './sync_baseline';

interface AppliedSection {
  /** What the backup holds. */
  readonly set: RecordSet;
  /** What this device held when the backup was made or fetched. */
  readonly before: RecordData;
  /** What it holds now that the backup was applied. */
  readonly now: RecordData;
  /** Records that the device could not take. They are offered again. */
  readonly skipped: ReadonlySet<string>;
}

interface SettledSection {
  /** What both agree on. Of a record that was changed in between it is what the device held before. */
  readonly digests: RecordDigests;
  /** Whether nothing was changed in between: else the next sync has news for the backup. */
  readonly isSettled: boolean;
}

export async function settleSection({ before, now, set, skipped }: AppliedSection): Promise<SettledSection> {
  const digests = new Map(
    set.tombstones.map(({ id, version }) => [id, SyncBaseline.digestOf(null, version)] as const),
  );
  let isSettled = true;
  for (const [id, data] of now) {
    const old = before.get(id);
    const isAgreed = set.records.get(id)?.holds(data) ?? false;
    const agreed = isAgreed ? data : old;
    if (!isAgreed && !sameData(old ?? null, data)) {
      isSettled = false;
    }
    if (agreed && !skipped.has(id)) {
      digests.set(id, SyncBaseline.digestOf(agreed, set.records.get(id)?.version));
    }
    await letPageDraw();
  }
  for (const [id, old] of before) {
    if (!now.has(id) && set.records.get(id)?.data) {
      digests.set(id, SyncBaseline.digestOf(old));
      isSettled = false;
    }
  }
  return { digests, isSettled };
}
