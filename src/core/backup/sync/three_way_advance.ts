import { letPageDraw } from '#/toolkit/let_page_draw';
import type { JsonObject } from '../../utils/json_object';
import type { BackupRecord } from '../format/records/backup_record';
import type { RecordData, RecordSet } from '../format/records/record_set';
import type { RecordVersion } from '../format/records/record_version';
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
  for (const [id, data] of local) {
    const record = current.records.get(id);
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
  return current.advance(
    desired,
    version,
    (record) => owns(record) && baseline.heldUnchanged(section, record.id, record.data),
  );
}
