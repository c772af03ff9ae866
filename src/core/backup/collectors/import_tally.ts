/*
 * Gathers counts, refusals and changed ids during an import; toReport copies them, so later
 * counting leaves a finished report as it was.
 */
import { ImportReport } from './import_report';

/** Counts while records are written. */
export class ImportTally {
  applied = 0;
  deleted = 0;
  readonly skipped: string[] = [];
  readonly skippedIds = new Set<string>();
  readonly changedIds = new Set<string>();

  skip(recordId: string, reason: string): void {
    this.skipped.push(`${recordId}: ${reason}`);
    this.skippedIds.add(recordId);
  }

  toReport(): ImportReport {
    return new ImportReport(this);
  }
}
