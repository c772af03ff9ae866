import { addExtension, Packr } from 'msgpackr/index-no-eval';
import { errorFromRecord, errorToRecord } from './error_record';

const errorExtension = 0x45;

addExtension({
  Class: Error,
  type: errorExtension,
  write: (error: Error) => errorToRecord(error),
  read: (record: Parameters<typeof errorFromRecord>[0]) => errorFromRecord(record),
});

/** Enough for one call with 32 MiB of bytes. */
export const longestMessage = 32 * 1024 * 1024 + 64 * 1024;

const firstBufferLength = 8192;
/** The encoder keeps its buffer, which grows with the largest message; after one beyond this it gets a new one. */
const keptBufferLength = 1024 * 1024;

/**
 * Values as they cross between the page and the host: bytes, `bigint`, null, undefined, Map, Set, Date and
 * errors arrive as they were sent. Anything with a function in it is refused.
 */
export class WireCodec {
  readonly #packr = new Packr({
    useRecords: true,
    maxSharedStructures: 0,
    useBigIntExtension: true,
    int64AsType: 'bigint',
    copyBuffers: true,
    moreTypes: true,
    writeFunction() {
      throw new TypeError('A function can not be sent.');
    },
  });

  encode(value: unknown): Uint8Array {
    const bytes = this.#packr.pack(value);
    if (bytes.length > keptBufferLength) {
      // biome-ignore lint/correctness/useHookAtTopLevel: it is no hook, it only has a name like one
      this.#packr.useBuffer(
        typeof Buffer === 'undefined'
          ? new Uint8Array(firstBufferLength)
          : Buffer.allocUnsafeSlow(firstBufferLength),
      );
    }
    if (bytes.length > longestMessage) {
      throw new RangeError(`A message of ${bytes.length} bytes is too long to be sent.`);
    }
    return bytes;
  }

  decode(bytes: Uint8Array): unknown {
    // Out of a `Buffer`, bytes would come as a `Buffer` again.
    return this.#packr.unpack(new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.length));
  }
}
