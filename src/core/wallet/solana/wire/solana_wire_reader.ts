/** The bytes are no transaction, or one of a kind that the wallet doesn't read. */
export class SolanaWireFormatException extends Error {
  override readonly name = 'SolanaWireFormatException';

  constructor(
    message: string,
    /** Of a message whose version is not known. */
    readonly version: number | null = null,
  ) {
    super(message);
  }
}

const largestLength = 0xffff;

/** Reads bytes from their beginning. Web pages may send any numbers, so each one is checked. */
export class SolanaWireReader {
  readonly #values: ArrayLike<number>;
  #position = 0;

  constructor(values: ArrayLike<number>) {
    this.#values = values;
  }

  get position(): number {
    return this.#position;
  }

  get isAtEnd(): boolean {
    return this.#position === this.#values.length;
  }

  byte(): number {
    const [value = 0] = this.take(1);
    return value;
  }

  take(count: number): Uint8Array {
    const end = this.#position + count;
    if (end > this.#values.length) {
      throw new SolanaWireFormatException('the bytes end early');
    }
    const values = Array.from({ length: count }, (_, place) => this.#values[this.#position + place] ?? -1);
    if (!values.every((value) => Number.isInteger(value) && value >= 0 && value <= 255)) {
      throw new SolanaWireFormatException('not a byte');
    }
    this.#position = end;
    return Uint8Array.from(values);
  }

  /** A length, with seven bits in each byte. There is one way only to write each. */
  shortVec(): number {
    let length = 0;
    for (let place = 0; place < 3; place += 1) {
      const value = this.byte();
      if (value === 0 && place > 0) {
        throw new SolanaWireFormatException('a length is not canonical');
      }
      length += (value & 0x7f) << (7 * place);
      if (length > largestLength) {
        throw new SolanaWireFormatException('a length is too large');
      }
      if (value < 0x80) {
        return length;
      }
    }
    throw new SolanaWireFormatException('a length is too long');
  }

  /** Bytes with their number before them. */
  bytes(): Uint8Array {
    return this.take(this.shortVec());
  }

  /** Things with their number before them. */
  list<T>(read: () => T): readonly T[] {
    return Array.from({ length: this.shortVec() }, read);
  }
}
