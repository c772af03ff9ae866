interface ImportReportFields {
  /** How many records were written, new or changed. */
  readonly applied: number;
  readonly deleted: number;
  /** Each refused record with the reason, in the order met. */
  readonly skipped: readonly string[];
  /** The refused ones. They are offered again later. */
  readonly skippedIds: ReadonlySet<string>;
  /** What was changed, added or deleted here since it was collected. It stays so, and still has to reach the backup. */
  readonly changedIds: ReadonlySet<string>;
}

/** What became of the records of one section. */
export class ImportReport implements ImportReportFields {
  readonly applied: number;
  readonly deleted: number;
  readonly skipped: readonly string[];
  readonly skippedIds: ReadonlySet<string>;
  readonly changedIds: ReadonlySet<string>;

  constructor({ applied, changedIds, deleted, skipped, skippedIds }: ImportReportFields) {
    this.applied = applied;
    this.deleted = deleted;
    this.skipped = [...skipped];
    this.skippedIds = new Set(skippedIds);
    this.changedIds = new Set(changedIds);
  }

  toString(): string {
    return `ImportReport(applied ${this.applied}, deleted ${this.deleted}, skipped ${this.skipped.length})`;
  }
}
