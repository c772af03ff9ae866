/*
 * Turns a sealed generation into bytes and back without needing a key. Reading goes from the bytes
 * to JSON, then to the header with its version checks, and then to the sections, which must be the
 * ones that the header declares. Writing produces canonical JSON, so that equal content gives
 * equal bytes and `digestHex` can serve as its identity. Decryption is left to `openGeneration`.
 */
import { base64 } from '@scure/base';
import { FormatException } from '#/toolkit/format_exception';
import { letPageDraw } from '#/toolkit/let_page_draw';
import type { JsonObject } from '../../../utils/json_object';
import { BackupCrypto } from '../backup_crypto';
import {
  CorruptSectionException,
  MalformedGenerationException,
  readerVersion,
  UnsupportedGenerationException,
} from '../backup_exceptions';
import { canonicalJson } from '../json/canonical_json';
import { decodeJsonBytes } from '../json/decode_json_bytes';
import { isJsonMap } from '../json/is_json_map';
import { isSafeJsonInteger } from '../json/json_numbers';
import { utf8Bytes } from '../utf8_bytes';
import { GenerationHeader } from './generation_header';
import type { SealedSection } from './section_cipher';

const magic = 'tw-backup-generation';
/** Stands nowhere else in a generation: within texts the quotes are escaped. */
const emptyCiphertext = '"ct":""';

/** One whole backup, as it lies in the cloud or in a file. Nothing of it is secret. */
export class SealedGeneration {
  constructor(
    readonly header: GenerationHeader,
    readonly wrappedDataKey: Uint8Array,
    /** By name. */
    readonly sections: ReadonlyMap<string, SealedSection>,
  ) {}

  /**
   * Reads what `encode` made, without any key. Throws a `BackupFormatException`, or the `RangeError` of a header whose
   * fields don't fit together.
   */
  static decode(bytes: Uint8Array): SealedGeneration {
    return SealedGeneration.fromJson(jsonIn(bytes));
  }

  static fromJson(json: unknown): SealedGeneration {
    if (!isJsonMap(json)) {
      throw new MalformedGenerationException('envelope is not an object');
    }
    if (json.magic !== magic) {
      throw new MalformedGenerationException('missing magic');
    }
    // Comes before the sections are read, so that a generation of a later format is reported as
    // unsupported and not as malformed.
    const header = readableHeader(json);
    const sections = sectionsIn(json);
    const declared = new Set(header.sections.map(({ name }) => name));
    // Together with the next loop this makes the two sets of names equal. One that is declared but
    // absent is reported as a corrupt section, and one that is present but undeclared as a
    // malformed generation.
    for (const name of declared) {
      if (!sections.has(name)) {
        throw new CorruptSectionException(name, 'declared but missing');
      }
    }
    for (const name of sections.keys()) {
      if (!declared.has(name)) {
        throw new MalformedGenerationException(`section "${name}" present but not declared in header`);
      }
    }
    return new SealedGeneration(header, bytesIn(json, 'wrappedDataKey', 'wrappedDataKey'), sections);
  }

  /** `textOf` writes the ciphertexts. */
  toJson(textOf: (ct: Uint8Array) => string = base64.encode): JsonObject {
    const sections = [...this.sections].map(([name, { nonce, ct }]) => [
      name,
      { nonce: base64.encode(nonce), ct: textOf(ct) },
    ]);
    return {
      magic,
      formatVersion: this.header.formatVersion,
      header: this.header.toJson(),
      wrappedDataKey: base64.encode(this.wrappedDataKey),
      sections: Object.fromEntries(sections),
    };
  }

  /** Its canonical JSON. The page goes on drawing, however large it is. */
  async encode(): Promise<Uint8Array> {
    // The long texts come last, as they need no escapes: each level of the JSON would copy them once more.
    const [start = '', ...rest] = canonicalJson(this.toJson(() => '')).split(emptyCiphertext);
    // Has to be the order in which the canonical JSON lists the sections, since the gaps are
    // filled by position and not by name.
    const sections = [...this.sections].sort(([a], [b]) => (a < b ? -1 : 1));
    // Puts each ciphertext back where the text was split. Two sections split it into three pieces:
    // `start`, `rest[0]` between the two ciphertexts and `rest[1]` after the second. Base64 has no
    // character that JSON must escape, so the result is still the canonical text.
    const filled = sections.map(([, { ct }], index) => `"ct":"${base64.encode(ct)}"${rest[index]}`);
    const text = [start, ...filled].join('');
    // Lets the page draw between the two long steps, joining the text and turning it into bytes.
    await letPageDraw();
    return utf8Bytes(text);
  }

  /** Tells generations apart by their content. */
  async digestHex(): Promise<string> {
    return BackupCrypto.largeSha256Hex(await this.encode());
  }
}

function jsonIn(bytes: Uint8Array): unknown {
  try {
    return decodeJsonBytes(bytes);
  } catch (error) {
    // Only a `FormatException` means that the bytes are at fault; any other error goes on
    // unchanged.
    throw error instanceof FormatException ? new MalformedGenerationException('not JSON') : error;
  }
}

function readableHeader(json: JsonObject): GenerationHeader {
  const version = json.formatVersion;
  if (!isSafeJsonInteger(version)) {
    throw new MalformedGenerationException('formatVersion missing');
  }
  // Is decided before the header is looked at, because a later format may lay it out differently.
  if (version > readerVersion) {
    throw new UnsupportedGenerationException(version);
  }
  if (version < 1) {
    throw new MalformedGenerationException(`formatVersion ${version} too old`);
  }
  if (!isJsonMap(json.header)) {
    throw new MalformedGenerationException('header missing');
  }
  const header = GenerationHeader.fromJson(json.header);
  // The sections are sealed together with the header but not with the envelope around it. This
  // comparison ties the envelope's version to the one that the sealing covers.
  if (header.formatVersion !== version) {
    throw new MalformedGenerationException('header/envelope version differ');
  }
  header.checkReadable();
  return header;
}

function sectionsIn(json: JsonObject): ReadonlyMap<string, SealedSection> {
  if (!isJsonMap(json.sections)) {
    throw new MalformedGenerationException('sections missing');
  }
  return new Map(
    Object.entries(json.sections).map(([name, section]) => {
      if (!isJsonMap(section)) {
        throw new MalformedGenerationException(`section "${name}" malformed`);
      }
      // The length of the nonce isn't checked here; `SectionCipher.open` does that.
      const nonce = bytesIn(section, 'nonce', `section "${name}" nonce`);
      return [name, { nonce, ct: bytesIn(section, 'ct', `section "${name}" ciphertext`) }];
    }),
  );
}

/**
 * An empty text passes and gives zero bytes. `what` names the value in the messages, with its
 * section where it belongs to one.
 */
function bytesIn(json: JsonObject, field: string, what: string): Uint8Array {
  const text = json[field];
  if (typeof text !== 'string') {
    throw new MalformedGenerationException(`${what} missing`);
  }
  try {
    return base64.decode(text);
  } catch {
    throw new MalformedGenerationException(`${what} is not base64`);
  }
}
