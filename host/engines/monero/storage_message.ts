/** A member of a message: its name behind the name's length, a kind, and the value. */
type Member = readonly [name: string, kind: number, value: Uint8Array];

const number = 5;
const text = 10;
const section = 12;
const list = 0x80;
/** Bytes of the kinds that always take as many. */
const widths: Readonly<Record<number, number>> = {
  1: 8,
  2: 4,
  3: 2,
  4: 1,
  5: 8,
  6: 4,
  7: 2,
  8: 1,
  9: 8,
  11: 1,
};
const signature = Buffer.from('011101010101020101', 'hex');

/** Reads the binary messages of Monero's daemons where they lie: they are too large to be taken apart. */
export class MessageReader {
  readonly bytes: Uint8Array;
  readonly #view: DataView;
  at: number;

  constructor(bytes: Uint8Array, at = signature.length) {
    this.bytes = bytes;
    this.#view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    this.at = at;
  }

  /** A size takes 1, 2, 4 or 8 bytes, as its lowest two bits say. */
  size(): number {
    const { at } = this;
    const kind = (this.bytes[at] ?? 0) & 3;
    this.at += 1 << kind;
    switch (kind) {
      case 0:
        return this.#view.getUint8(at) >>> 2;
      case 1:
        return this.#view.getUint16(at, true) >>> 2;
      case 2:
        return this.#view.getUint32(at, true) >>> 2;
      default:
        return Number(this.#view.getBigUint64(at, true) >> 2n);
    }
  }

  /** For the value of a number, of any width. */
  number(kind: number): number {
    const bytes = this.bytes.slice(this.at, this.at + (widths[kind] ?? 0));
    return bytes.reduceRight((value, byte) => 256 * value + byte, 0);
  }

  /** For the value of a text: where it ends, and `at` is where it begins. */
  textEnd(): number {
    const length = this.size();
    return this.at + length;
  }

  /** Calls `read` where the value of each member begins. What it does not read to the end, which it says, is skipped. */
  section(read: (name: string, kind: number) => boolean): void {
    for (let left = this.size(); left > 0; left -= 1) {
      const start = this.at + 1;
      const end = start + (this.bytes[this.at] ?? 0);
      const kind = this.bytes[end] ?? 0;
      const value = end + 1;
      this.at = value;
      if (!read(String.fromCharCode(...this.bytes.subarray(start, end)), kind)) {
        this.at = value;
        this.skip(kind);
      }
    }
  }

  skip(kind: number): void {
    const width = widths[kind & ~list];
    if (kind & list) {
      const count = this.size();
      if (width) {
        this.at += width * count;
      } else {
        this.skipAll(kind & ~list, count);
      }
    } else if (width) {
      this.at += width;
    } else if (kind === text) {
      this.at = this.textEnd();
    } else if (kind === section) {
      for (let left = this.size(); left > 0; left -= 1) {
        this.at += 1 + (this.bytes[this.at] ?? 0);
        this.at += 1;
        this.skip(this.bytes[this.at - 1] ?? 0);
      }
    } else {
      throw new RangeError(`a value of kind ${kind}`);
    }
  }

  skipAll(kind: number, count: number): void {
    for (let left = count; left > 0; left -= 1) {
      this.skip(kind);
    }
  }
}

export const numberMember = (name: string, value: number): Member => {
  const bytes = Buffer.alloc(8);
  bytes.writeBigUInt64LE(BigInt(value));
  return [name, number, bytes];
};
export const textMember = (name: string, value: Uint8Array): Member => [
  name,
  text,
  Buffer.concat([size(value.length), value]),
];
/** `sections`: as they lie in a message, one behind the other. */
export const sectionsMember = (name: string, count: number, sections: Uint8Array): Member => [
  name,
  section | list,
  Buffer.concat([size(count), sections]),
];

export function messageOf(members: readonly Member[]): Uint8Array {
  return Buffer.concat([
    signature,
    size(members.length),
    ...members.flatMap(([name, kind, value]) => [
      Buffer.from([name.length]),
      Buffer.from(name),
      Buffer.from([kind]),
      value,
    ]),
  ]);
}

export function size(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(value * 4 + 2);
  return bytes;
}
