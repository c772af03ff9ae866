import { letPageDraw } from '#/toolkit/let_page_draw';
import type { JsonObject } from '../../utils/json_object';
import { BackupRecord } from '../format/records/backup_record';
import type { RecordData, RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import type { RecordDigests, SyncBaseline } from './sync_baseline';

interface ThreeWay {
  readonly section: string;
  /** What the backup holds. */
  readonly current: RecordSet;
  /** What this device holds. */
  readonly local: RecordData;
  /** What both last agreed on. */
  readonly baseline: SyncBaseline;
  /** What this device held when it made a generation that may arrive late. It is older than the version. */
  readonly sent: SyncBaseline;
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
  sent,
  version,
}: ThreeWay): Promise<RecordSet> {
  const desired = new Map<string, JsonObject>();
  // Both agreed on them once, but the backup was not read in full, or is a new one: whatever else is known of them is newer.
  const old: BackupRecord[] = [];
  // The user has taken back what may arrive late. Here it is as if nothing had been changed, but it has to be newer.
  const takenBack: BackupRecord[] = [];
  const sentBefore: RecordDigests = sent.sections.get(section) ?? new Map();
  for (const [id, data] of local) {
    const record = current.records.get(id);
    if (!record && baseline.sawUnchanged(section, id, data)) {
      old.push(new BackupRecord(id, new RecordVersion(0, version.device), data));
    }
    const isNewer = record && !record.holds(data) && !baseline.sawNewer(section, record);
    if (isNewer && baseline.sawUnchanged(section, id, data)) {
      if (record.data) {
        desired.set(id, record.data);
      }
    } else {
      // The same object where nothing changed: it needs no second comparison.
      desired.set(id, record?.holds(data) && record.data ? record.data : data);
      if (sentBefore.has(id) && !sent.sawUnchanged(section, id, data)) {
        takenBack.push(new BackupRecord(id, version, data));
      }
    }
    await letPageDraw();
  }
  for (const id of sentBefore.keys()) {
    const deleted = new BackupRecord(id, version, null);
    if (!local.has(id) && !current.records.get(id)?.data && owns(deleted)) {
      takenBack.push(deleted);
    }
  }
  return current
    .advance(
      desired,
      version,
      (record) =>
        owns(record) &&
        (baseline.heldUnchanged(section, record.id, record.data) || baseline.sawNewer(section, record)),
    )
    .with([...old, ...takenBack]);
}
