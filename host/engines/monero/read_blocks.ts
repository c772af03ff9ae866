import { MessageReader } from './storage_message';

export interface Output {
  readonly index: number;
  readonly key: Uint8Array;
  /** Tells most others that they are not meant. Null: outputs had none before 2022. */
  readonly tag: number | null;
}

const placesPerBlock = 2 ** 20;
/** Stands for all transactions of a block. */
export const wholeBlock = placesPerBlock - 1;

/** Where something lies in an answer: in a transaction of a block, both counted from 0 on. The reward comes first. */
const placeOf = (block: number, transaction: number) => block * placesPerBlock + transaction;
export const blockAt = (place: number) => Math.floor(place / placesPerBlock);
export const transactionAt = (place: number) => place % placesPerBlock;

/** A key of a transaction, and the outputs whose owner it may tell. */
export interface OutputTest {
  readonly place: number;
  readonly key: Uint8Array;
  readonly outputs: readonly Output[];
}

/** What those transactions say that a wallet has to know. */
export interface ReadBlocks {
  readonly tests: OutputTest[];
  /** What marks a coin as spent. */
  readonly keyImages: (readonly [place: number, keyImage: Uint8Array])[];
  /** Places of what is not understood here. */
  readonly odd: Set<number>;
}

/** Reads the blocks of a daemon's answer. */
export function readBlocks(answer: Uint8Array): ReadBlocks {
  const blocksAt: number[] = [];
  const reader = new MessageReader(answer);
  reader.section((name) => {
    if (name !== 'blocks') {
      return false;
    }
    for (let left = reader.size(); left > 0; left -= 1) {
      blocksAt.push(reader.at);
      reader.skip(12);
    }
    return true;
  });
  return readBlocksAt(answer, blocksAt, 0, 1);
}

/** Reads every so many of the blocks that begin there, from one on. */
export function readBlocksAt(
  answer: Uint8Array,
  blocksAt: readonly number[],
  first: number,
  step: number,
): ReadBlocks {
  const read: ReadBlocks = { tests: [], keyImages: [], odd: new Set() };
  for (let block = first; block < blocksAt.length; block += step) {
    readBlock(new MessageReader(answer, blocksAt[block]), block, read);
  }
  return read;
}

function readBlock(reader: MessageReader, block: number, read: ReadBlocks): void {
  const whole = placeOf(block, wholeBlock);
  let told = 0;
  let found = 0;
  const readText = (place: number, readFrom: (blob: Blob) => void) => {
    const end = reader.textEnd();
    try {
      readFrom(new Blob(reader.bytes.subarray(reader.at, end)));
    } catch {
      read.odd.add(place);
    }
    reader.at = end;
    return true;
  };
  const readOther = () => {
    found += 1;
    const place = placeOf(block, found);
    return readText(place, (blob) => readTransaction(blob, place, read));
  };
  reader.section((name, kind) => {
    if (name === 'block') {
      return readText(whole, (blob) => {
        readPreviousHash(blob);
        blob.take(4); // The nonce ends the header.
        const version = readTransaction(blob, placeOf(block, 0), read);
        // From version 2 on it says that it has no signatures.
        blob.take(version > 1 ? 1 : 0);
        told = blob.varint();
      });
    }
    if (name !== 'txs') {
      return false;
    }
    for (let left = reader.size(); left > 0; left -= 1) {
      if (kind === 0x8a) {
        readOther();
      } else {
        reader.section((member) => member === 'blob' && readOther());
      }
    }
    return true;
  });
  if (found !== told) {
    read.odd.add(whole);
  }
}

/** Reads what Monero writes into its blocks. */
class Blob {
  readonly #bytes: Uint8Array;
  #at = 0;

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes;
  }

  get isAtEnd(): boolean {
    return this.#at === this.#bytes.length;
  }

  byte(): number {
    const byte = this.#bytes[this.#at];
    if (byte === undefined) {
      throw new RangeError('It ends too early.');
    }
    this.#at += 1;
    return byte;
  }

  varint(): number {
    let value = 0;
    for (let factor = 1; ; factor *= 128) {
      const byte = this.byte();
      value += (byte & 127) * factor;
      if (byte < 128) {
        return value;
      }
    }
  }

  take(length: number): Uint8Array {
    const start = this.#at;
    this.#at += length;
    if (this.#at > this.#bytes.length) {
      throw new RangeError('It ends too early.');
    }
    return this.#bytes.subarray(start, this.#at);
  }
}

/** The hash of the block before. */
export const previousHashIn = (block: Uint8Array): Uint8Array => readPreviousHash(new Blob(block));

/** It comes after two versions and the time. */
function readPreviousHash(blob: Blob): Uint8Array {
  blob.varint();
  blob.varint();
  blob.varint();
  return blob.take(32);
}

/** Gives its version. */
function readTransaction(blob: Blob, place: number, read: ReadBlocks): number {
  const version = blob.varint();
  blob.varint();
  for (let left = blob.varint(); left > 0; left -= 1) {
    readInput(blob, place, read);
  }
  const outputs = Array.from({ length: blob.varint() }, (_, index) => readOutput(blob, index));
  const { keys, keysOfOutputs } = readExtra(new Blob(blob.take(blob.varint())));
  if (keysOfOutputs && keysOfOutputs.length !== outputs.length) {
    throw new RangeError('An output lacks its key.');
  }
  for (const key of keys) {
    read.tests.push({ place, key, outputs });
  }
  keysOfOutputs?.forEach((key, index) => {
    read.tests.push({ place, key, outputs: outputs.slice(index, index + 1) });
  });
  return version;
}

function readInput(blob: Blob, place: number, read: ReadBlocks): void {
  const keyImage = readSpending(blob, () => {});
  if (keyImage) {
    read.keyImages.push([place, keyImage]);
  }
}

/** Gives its key image, or null for a reward. `onOutput` is told the numbers of all outputs that may be the spent one. */
function readSpending(blob: Blob, onOutput: (output: number) => void): Uint8Array | null {
  const kind = blob.byte();
  blob.varint();
  if (kind === 0xff) {
    return null;
  }
  if (kind !== 2) {
    throw new RangeError(`an input of kind ${kind}`);
  }
  let output = 0;
  for (let left = blob.varint(); left > 0; left -= 1) {
    output += blob.varint();
    onOutput(output);
  }
  return blob.take(32);
}

/** Whether a transaction may spend one of the outputs with these numbers, among those of its amount. */
export function maySpend(transaction: Uint8Array, outputs: ReadonlySet<number>): boolean {
  let isFound = false;
  try {
    const blob = new Blob(transaction);
    blob.varint();
    blob.varint();
    for (let left = blob.varint(); left > 0; left -= 1) {
      readSpending(blob, (output) => {
        isFound ||= outputs.has(output);
      });
    }
  } catch {
    // What is odd is for the wallet.
    return true;
  }
  return isFound;
}

function readOutput(blob: Blob, index: number): Output {
  blob.varint();
  const kind = blob.byte();
  if (kind !== 2 && kind !== 3) {
    throw new RangeError(`an output of kind ${kind}`);
  }
  return { index, key: blob.take(32), tag: kind === 3 ? blob.byte() : null };
}

function readExtra(extra: Blob) {
  const keys: Uint8Array[] = [];
  let keysOfOutputs: Uint8Array[] | null = null;
  while (!extra.isAtEnd) {
    const kind = extra.byte();
    if (kind === 0) {
      // Only zeros may follow.
      break;
    }
    if (kind === 1) {
      keys.push(extra.take(32));
    } else if (kind === 4) {
      const found = Array.from({ length: extra.varint() }, () => extra.take(32));
      keysOfOutputs ??= found;
    } else if (kind === 2 || kind === 3 || kind === 0xde) {
      extra.take(extra.varint());
    } else {
      throw new RangeError(`a field of kind ${kind}`);
    }
  }
  return { keys, keysOfOutputs };
}

/** Its first six bytes tell it from all others, or nearly so. */
export function shortImage(image: Uint8Array): number {
  return Buffer.from(image.buffer, image.byteOffset, 6).readUIntLE(0, 6);
}
