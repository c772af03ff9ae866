import { Value } from '#/toolkit/value';
import { isTime } from '../../../utils/is_time';
import type { JsonObject } from '../../../utils/json_object';
import {
  MalformedGenerationException,
  readerVersion,
  UnsupportedGenerationException,
} from '../backup_exceptions';
import { canonicalJsonBytes } from '../json/canonical_json';
import { isJsonMap } from '../json/is_json_map';
import { isSafeJsonInteger } from '../json/json_numbers';
import type { SectionDescriptor } from './section_descriptor';

interface GenerationHeaderFields {
  readonly generationId: string;
  /** Those that this one succeeds. */
  readonly parentIds: readonly string[];
  /** Of the `AccountKeyset` that opens it. */
  readonly keysetId: string;
  readonly writerBuild: number;
  /** The oldest writer that may publish a successor. */
  readonly minWriterBuild: number;
  /** Milliseconds since 1970. */
  readonly createdAtMs: number;
  readonly devicePseudonym: string;
  readonly platform: string;
  /** Greater than that of every generation which its writer knew. */
  readonly lamport: number;
  /** Sorted by name. */
  readonly sections: readonly SectionDescriptor[];
  readonly formatVersion: number;
  /** The oldest reader that can open it. */
  readonly minReaderVersion: number;
}

type Versions = 'formatVersion' | 'minReaderVersion';

export type NewGenerationHeader = Omit<GenerationHeaderFields, Versions> &
  Partial<Pick<GenerationHeaderFields, Versions>>;

/**
 * The part of a generation, which is one whole backup, that travels in the clear. Each section is sealed together with
 * it, so none of its fields can be changed.
 */
export class GenerationHeader extends Value<GenerationHeaderFields> {
  /** Throws a `RangeError` for fields that don't fit together. */
  constructor(fields: NewGenerationHeader) {
    super({ formatVersion: 1, minReaderVersion: 1, ...fields, sections: sortedSections(fields.sections) });
    for (const name of ['generationId', 'keysetId', 'devicePseudonym'] as const) {
      if (this[name] === '') {
        throw new RangeError(`${name} required`);
      }
    }
    if (!isTime(this.createdAtMs)) {
      throw new RangeError('createdAtMs out of range');
    }
    if (this.minReaderVersion > this.formatVersion) {
      throw new RangeError('minReaderVersion cannot exceed formatVersion');
    }
    if (this.minWriterBuild > this.writerBuild) {
      throw new RangeError('minWriterBuild cannot exceed writerBuild');
    }
    if (this.parentIds.includes(this.generationId)) {
      throw new RangeError('a generation cannot be its own parent');
    }
  }

  /**
   * Reads what `toJson` made. Throws a `MalformedGenerationException`, or the constructor's `RangeError`: both mean that
   * the generation is damaged.
   */
  static fromJson(json: JsonObject): GenerationHeader {
    const sections = listIn(json, 'sections');
    const parentIds = listIn(json, 'parentIds');
    return new GenerationHeader({
      formatVersion: integerIn(json, 'formatVersion'),
      minReaderVersion: integerIn(json, 'minReaderVersion'),
      generationId: textIn(json, 'generationId'),
      parentIds: parentIds.map(parentId),
      keysetId: textIn(json, 'keysetId'),
      writerBuild: integerIn(json, 'writerBuild'),
      minWriterBuild: integerIn(json, 'minWriterBuild'),
      createdAtMs: integerIn(json, 'createdAtMs'),
      devicePseudonym: textIn(json, 'devicePseudonym'),
      platform: textIn(json, 'platform'),
      lamport: integerIn(json, 'lamport'),
      sections: sections.map(descriptor),
    });
  }

  toJson(): JsonObject {
    // Named one by one: everybody can read what stands here.
    return {
      formatVersion: this.formatVersion,
      minReaderVersion: this.minReaderVersion,
      generationId: this.generationId,
      parentIds: this.parentIds,
      keysetId: this.keysetId,
      writerBuild: this.writerBuild,
      minWriterBuild: this.minWriterBuild,
      createdAtMs: this.createdAtMs,
      devicePseudonym: this.devicePseudonym,
      platform: this.platform,
      lamport: this.lamport,
      sections: this.sections.map(({ name, schemaVersion, required }) => ({ name, schemaVersion, required })),
    };
  }

  /** What each section is sealed together with. */
  aadBytes(): Uint8Array {
    return canonicalJsonBytes(this.toJson());
  }

  /** Throws an `UnsupportedGenerationException` when it needs a later version of the app. */
  checkReadable(): void {
    if (this.minReaderVersion > readerVersion) {
      throw new UnsupportedGenerationException(this.minReaderVersion);
    }
  }

  override toString(): string {
    const { generationId, lamport, keysetId, sections } = this;
    return `GenerationHeader(${generationId}, lamport ${lamport}, keyset ${keysetId}, ${sections.length} sections)`;
  }
}

function sortedSections(sections: readonly SectionDescriptor[]): readonly SectionDescriptor[] {
  const names = new Set<string>();
  for (const { name } of sections) {
    if (name === '') {
      throw new RangeError('section name required');
    }
    if (names.has(name)) {
      throw new RangeError(`duplicate section "${name}"`);
    }
    names.add(name);
  }
  return sections.toSorted((a, b) => (a.name < b.name ? -1 : 1));
}

function parentId(json: unknown): string {
  if (typeof json !== 'string' || json === '') {
    throw new MalformedGenerationException('bad parent id');
  }
  return json;
}

function descriptor(json: unknown): SectionDescriptor {
  if (!isJsonMap(json)) {
    throw new MalformedGenerationException('bad section descriptor');
  }
  return {
    name: textIn(json, 'name'),
    schemaVersion: integerIn(json, 'schemaVersion'),
    required: json.required === true,
  };
}

function textIn(json: JsonObject, name: string): string {
  const value = json[name];
  return typeof value === 'string' && value !== '' ? value : missing(name);
}

function integerIn(json: JsonObject, name: string): number {
  const value = json[name];
  return isSafeJsonInteger(value) ? value : missing(name);
}

function listIn(json: JsonObject, name: string): readonly unknown[] {
  const value = json[name];
  return Array.isArray(value) ? value : missing(name);
}

function missing(name: string): never {
  throw new MalformedGenerationException(`header.${name} missing`);
}
