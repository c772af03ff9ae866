import { addExtension, Packr } from 'msgpackr';
import { errorFromRecord, errorToRecord } from './error_record';

const errorExtension = 0x45;

addExtension({
  Class: Error,
  type: errorExtension,
  write: (error: Error) => errorToRecord(error),
  read: (record: Parameters<typeof errorFromRecord>[0]) => errorFromRecord(record),
});

/**
 * Values as they cross between the page and the host: bytes, `bigint`, null, undefined, Map, Set, Date and
 * errors arrive as they were sent.
 */
export class WireCodec {
  readonly #packr = new Packr({
    useRecords: true,
    maxSharedStructures: 0,
    useBigIntExtension: true,
    int64AsType: 'bigint',
    copyBuffers: true,
    moreTypes: true,
  });

  encode(value: unknown): Uint8Array {
    return this.#packr.pack(value);
  }

  decode(bytes: Uint8Array): unknown {
    return this.#packr.unpack(bytes);
  }
}
