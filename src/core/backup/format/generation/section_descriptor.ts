/** What a backup tells in the clear of one of its sections. */
export interface SectionDescriptor {
  readonly name: string;
  readonly schemaVersion: number;
  /** Who can't read this section must not use the backup at all. */
  readonly required: boolean;
}
