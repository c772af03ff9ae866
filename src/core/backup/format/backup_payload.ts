import { letPageDraw } from '#/toolkit/let_page_draw';
import { CorruptSectionException } from './backup_exceptions';
import type { GenerationHeader } from './generation/generation_header';
import { newestFirst } from './generation/newest_first';
import type { OpenGeneration } from './generation/open_generation';
import type { SectionDescriptor } from './generation/section_descriptor';
import { RecordSet } from './records/record_set';
import { encodeInPieces } from './sections/encode_in_pieces';
import type { SectionCodec } from './sections/section_codec';
import { cloudSections, type SectionRegistry } from './sections/section_registry';

/** A section that this version can't read. It is written back as it came. */
export interface OpaqueSection {
  readonly descriptor: SectionDescriptor;
  readonly bytes: Uint8Array;
}

type Sections = ReadonlyMap<string, RecordSet>;
type OpaqueSections = ReadonlyMap<string, OpaqueSection>;

interface Sealable {
  readonly descriptors: readonly SectionDescriptor[];
  /** By name. With phrases in the clear: whoever seals them wipes them. */
  readonly plaintexts: ReadonlyMap<string, Uint8Array>;
}

/** One end of the history of backups. */
export interface BackupTip {
  readonly header: Pick<GenerationHeader, 'generationId' | 'lamport'>;
  readonly payload: BackupPayload;
}

/** What one backup says. It never changes: each operation answers a new one. */
export class BackupPayload {
  static readonly empty = new BackupPayload(new Map());

  constructor(
    readonly sections: Sections,
    readonly opaque: OpaqueSections = new Map(),
  ) {}

  /** Throws a `BackupFormatException` for a damaged section. What its records hold is a matter of `validate`. */
  static async fromOpenGeneration(
    { header, sections: plaintexts }: OpenGeneration,
    registry: SectionRegistry = cloudSections,
  ): Promise<BackupPayload> {
    const sections = new Map<string, RecordSet>();
    const opaque = new Map<string, OpaqueSection>();
    for (const descriptor of header.sections) {
      const { name, schemaVersion } = descriptor;
      const bytes = plaintexts.get(name);
      if (!bytes) {
        throw new CorruptSectionException(name, 'declared but not opened');
      }
      const codec = registry.get(name);
      if (codec && schemaVersion <= codec.schemaVersion) {
        sections.set(name, codec.decode(bytes));
      } else {
        // A copy, because the generation wipes its own.
        opaque.set(name, { descriptor, bytes: bytes.slice() });
      }
      await letPageDraw();
    }
    return new BackupPayload(sections, opaque);
  }

  /**
   * Record by record the newest of all tips. Of a section that the newest tip holds unread, its copy stays, and those of
   * the others are left.
   */
  static async merge(tips: readonly BackupTip[]): Promise<BackupPayload> {
    if (tips.length === 0) {
      throw new RangeError('nothing to merge');
    }
    const payloads = tips.toSorted((a, b) => newestFirst(a.header, b.header)).map(({ payload }) => payload);
    const names = new Set([
      ...payloads.flatMap(({ sections }) => [...sections.keys()]),
      ...payloads.flatMap(({ opaque }) => [...opaque.keys()]),
    ]);
    const sections = new Map<string, RecordSet>();
    const opaque = new Map<string, OpaqueSection>();
    for (const name of names) {
      const newest = payloads.find((payload) => payload.sections.has(name) || payload.opaque.has(name));
      const unread = newest?.opaque.get(name);
      if (unread) {
        opaque.set(name, unread);
      } else {
        const sets = payloads.flatMap((payload) => payload.sections.get(name) ?? []);
        sections.set(name, RecordSet.merge(sets));
      }
      await letPageDraw();
    }
    return new BackupPayload(sections, opaque);
  }

  /** The same for an account that may hold nothing readable. */
  static async mergeOrEmpty(tips: readonly BackupTip[]): Promise<BackupPayload> {
    return tips.length > 0 ? BackupPayload.merge(tips) : BackupPayload.empty;
  }

  /** What this version can't read, but would have to: nothing of the backup may be used. */
  get blockedBy(): SectionDescriptor[] {
    return [...this.opaque.values()].map(({ descriptor }) => descriptor).filter(({ required }) => required);
  }

  /** All sections of the registry, empty ones too, and the unread ones. Throws for a record that breaks the rules. */
  async toSealable(registry: SectionRegistry = cloudSections): Promise<Sealable> {
    const descriptors: SectionDescriptor[] = [];
    const plaintexts = new Map<string, Uint8Array>();
    for (const codec of registry.values()) {
      const { name, required, schemaVersion } = codec;
      if (!this.opaque.has(name)) {
        descriptors.push({ name, schemaVersion, required });
        plaintexts.set(name, await encodeInPieces(codec, this.sectionOrEmpty(codec)));
        await letPageDraw();
      }
    }
    for (const [name, { bytes, descriptor }] of this.opaque) {
      descriptors.push(descriptor);
      plaintexts.set(name, bytes.slice());
    }
    return { descriptors, plaintexts };
  }

  /** Throws a `SectionRecordException` for a record that breaks the rules of its section. */
  validate(registry: SectionRegistry = cloudSections): void {
    for (const [name, set] of this.sections) {
      const codec = registry.get(name);
      if (!codec) {
        throw new Error(`no codec for decoded section "${name}"`);
      }
      codec.validateAll(set);
    }
  }

  sectionOrEmpty({ name, schemaVersion }: SectionCodec): RecordSet {
    return this.sections.get(name) ?? new RecordSet(schemaVersion);
  }

  /** A section that is there unread stays: a later version of the app wrote it, and this one must not replace it. */
  withSection(name: string, set: RecordSet): BackupPayload {
    return this.opaque.has(name)
      ? this
      : new BackupPayload(new Map([...this.sections, [name, set]]), this.opaque);
  }

  toString(): string {
    const blocking = this.blockedBy.map(({ name }) => name).join(',');
    const counts = `${this.sections.size} sections, ${this.opaque.size} opaque`;
    return `BackupPayload(${counts}${blocking && `, blocked by ${blocking}`})`;
  }
}
