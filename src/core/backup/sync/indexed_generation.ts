/*
 * Holds what was found out about one generation, and turns it into JSON and back for the stored
 * index. `toJson` leaves out what is null and `fromJson` puts the null back, so a new field has to
 * be added to both.
 */
import { Value } from '#/toolkit/value';
import type { JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import { GenerationHeader } from '../format/generation/generation_header';
import { isJsonMap } from '../format/json/is_json_map';
import { type GenerationVerdict, parseGenerationVerdict } from './generation_verdict';

interface IndexedGenerationFields {
  readonly generationId: string;
  /** Of the stored bytes, as the account lists it. Empty: nobody knows it. */
  readonly digest: string;
  readonly verdict: GenerationVerdict;
  /** Null: it could not even be told whose it is. */
  readonly header: GenerationHeader | null;
  /** Why it has this verdict. */
  readonly detail: string | null;
  readonly sizeBytes: number;
  readonly serverModifiedAtMs: number | null;
}

type Details = 'header' | 'detail' | 'sizeBytes' | 'serverModifiedAtMs';

/** What this device knows of one generation in the account. */
export class IndexedGeneration extends Value<IndexedGenerationFields> {
  constructor(
    fields: Omit<IndexedGenerationFields, Details> & Partial<Pick<IndexedGenerationFields, Details>>,
  ) {
    // The given fields are spread last, so that they win over the defaults. A key that is present
    // with the value undefined would win as well.
    super({ header: null, detail: null, sizeBytes: 0, serverModifiedAtMs: null, ...fields });
  }

  /** Throws for anything but what `toJson` made. */
  static fromJson(json: unknown): IndexedGeneration {
    // Has to come before the destructuring: that would throw a TypeError for null, which the index
    // doesn't take for a damaged entry and would pass on.
    const record = new JsonRecord(json);
    const { header, verdict } = json as JsonObject;
    // An unknown verdict becomes 'decoded', and a header that is no JSON map becomes null. A map
    // that `GenerationHeader` refuses costs the whole entry.
    return new IndexedGeneration({
      generationId: record.text('generationId'),
      digest: record.text('digest'),
      verdict: parseGenerationVerdict(verdict),
      header: isJsonMap(header) ? GenerationHeader.fromJson(header) : null,
      detail: record.textOrNull('detail'),
      sizeBytes: record.integerOrNull('sizeBytes') ?? 0,
      serverModifiedAtMs: record.integerOrNull('serverModifiedAtMs'),
    });
  }

  toJson(): JsonObject {
    const { generationId, digest, verdict, header, detail, sizeBytes, serverModifiedAtMs } = this;
    return {
      generationId,
      digest,
      verdict,
      header: header?.toJson(),
      detail: detail ?? undefined,
      sizeBytes,
      serverModifiedAtMs: serverModifiedAtMs ?? undefined,
    };
  }

  /**
   * Without a `detail` the old one is dropped, as it explained the old verdict.
   */
  withVerdict(verdict: GenerationVerdict, detail: string | null = null): IndexedGeneration {
    return this.copyWith({ verdict, detail });
  }

  override toString(): string {
    const detail = this.detail === null ? '' : ` "${this.detail}"`;
    return `IndexedGeneration(${this.generationId} ${this.verdict}${detail})`;
  }
}
