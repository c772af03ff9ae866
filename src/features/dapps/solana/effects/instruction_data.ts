/*
 * Reads numbers and addresses at given offsets of an instruction's bytes, little-endian, with null
 * in place of an exception when the data is too short.
 */
import { base58 } from '@scure/base';

const addressLength = 32;

/** The data of an instruction. What reaches past its end is null. */
export class InstructionData {
  readonly #bytes: Uint8Array;
  readonly #view: DataView;

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes;
    // The bytes can be a part of a larger buffer, so the view needs their offset and length.
    this.#view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  }

  get length(): number {
    return this.#bytes.length;
  }

  byte(offset: number): number | null {
    return this.#bytes[offset] ?? null;
  }

  uint32(offset: number): number | null {
    return this.#has(offset, 4) ? this.#view.getUint32(offset, true) : null;
  }

  uint64(offset: number): bigint | null {
    return this.#has(offset, 8) ? this.#view.getBigUint64(offset, true) : null;
  }

  address(offset: number): string | null {
    return this.#has(offset, addressLength)
      ? base58.encode(this.#bytes.subarray(offset, offset + addressLength))
      : null;
  }

  #has(offset: number, length: number): boolean {
    // Eight bytes at offset 4 need a length of at least 12.
    return offset + length <= this.length;
  }
}
