import { letPageDraw } from '#/toolkit/let_page_draw';
import type { JsonObject } from '../../utils/json_object';
import { BackupRecord } from '../format/records/backup_record';
import type { RecordData, RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import type { SyncBaseline } from './sync_baseline';

interface ThreeWay {
  readonly section: string;
  /** What the backup holds. */
  readonly current: RecordSet;
  /** What this device holds. */
  readonly local: RecordData;
  /** What both last agreed on. */
  readonly baseline: SyncBaseline;
  readonly version: RecordVersion;
  /** Whether a record that is missing here may count as deleted here. */
  readonly owns: (record: BackupRecord) => boolean;
}

/** The section with what was changed on this device. What was not changed here is the backup's. */
export async function threeWayAdvance({
  baseline,
  current,
  local,
  owns,
  section,
  version,
}: ThreeWay): Promise<RecordSet> {
  const desired = new Map<string, JsonObject>();
  // Both agreed on them once, but the backup was not read in full, or is a new one: whatever else is known of them is newer.
  const old: BackupRecord[] = [];
  for (const [id, data] of local) {
    const record = current.records.get(id);
    if (!record && baseline.sawUnchanged(section, id, data)) {
      old.push(new BackupRecord(id, new RecordVersion(0, version.device), data));
    }
    if (record && !record.holds(data) && baseline.sawUnchanged(section, id, data)) {
      if (record.data) {
        desired.set(id, record.data);
      }
    } else {
      // The same object where nothing changed: it needs no second comparison.
      desired.set(id, record?.holds(data) && record.data ? record.data : data);
    }
    await letPageDraw();
  }
  return current
    .advance(
      desired,
      version,
      (record) => owns(record) && baseline.heldUnchanged(section, record.id, record.data),
    )
    .with(old);
}
