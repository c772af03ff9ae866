/*
 * Turns the bytes of a Solana message into an object and refuses those that don't fit together.
 * The constructor reads from a reader that moves on with each call, so its statements stand in the
 * order of the fields on the wire. Accounts from lookup tables stay mere indexes there: a caller
 * reads the `tables` first, then hands their entries to `accountKeys`, which builds the whole
 * list. Only at that point can a table or an entry turn out to be absent.
 */
import { base58 } from '@scure/base';
import { SolanaWireFormatException, SolanaWireReader } from './solana_wire_reader';

export interface SolanaCompiledInstruction {
  /** Where its program stands among the static keys. */
  readonly programIndex: number;
  /** Where its accounts stand in `accountKeys`. */
  readonly accountIndexes: Uint8Array;
  readonly data: Uint8Array;
}

/** Accounts that a transaction takes from a table on the chain. */
export interface SolanaLookup {
  readonly table: string;
  readonly writableIndexes: Uint8Array;
  readonly readonlyIndexes: Uint8Array;
}

/** By the address of each table. */
export type SolanaLookupTables = ReadonlyMap<string, readonly string[]>;

const longestMessage = 1232;
/**
 * An account index is a single byte, so 0 to 255 is as far as an instruction can point.
 */
const mostAccounts = 256;
const keyLength = 32;
const versionMark = 0x80;

/** What a transaction says, without its signatures. Every index in it leads somewhere. */
export class SolanaMessage {
  readonly requiredSignatures: number;
  readonly staticKeys: readonly string[];
  readonly recentBlockhash: string;
  readonly instructions: readonly SolanaCompiledInstruction[];
  readonly lookups: readonly SolanaLookup[];

  /** Takes all that is left to read. */
  constructor(reader: SolanaWireReader) {
    const first = reader.byte();
    const isVersioned = first >= versionMark;
    // Negative for a message without a version, and not looked at then: a first byte of 2 gives
    // -126.
    const version = first - versionMark;
    if (isVersioned && version !== 0) {
      throw new SolanaWireFormatException(`version ${version} transactions are not supported`, version);
    }
    // With a version, the number of signers is the byte after it. Otherwise the first byte was
    // that number already.
    this.requiredSignatures = isVersioned ? reader.byte() : first;
    const readonlySigned = reader.byte();
    const readonlyUnsigned = reader.byte();
    this.staticKeys = reader.list(() => keyIn(reader));
    this.#checkHeader(readonlySigned, readonlyUnsigned);
    this.recentBlockhash = keyIn(reader);
    this.instructions = reader.list(() => ({
      programIndex: reader.byte(),
      accountIndexes: reader.bytes(),
      data: reader.bytes(),
    }));
    this.lookups = isVersioned ? reader.list(() => lookupIn(reader)) : [];
    if (!reader.isAtEnd) {
      throw new SolanaWireFormatException('bytes follow the message');
    }
    // Has to wait for the instructions and the lookups, because loaded accounts raise the highest
    // valid index.
    this.#checkIndexes();
  }

  /** In the order of their signatures. */
  get signers(): readonly string[] {
    return this.staticKeys.slice(0, this.requiredSignatures);
  }

  get loadedCount(): number {
    return this.lookups.reduce(
      (sum, { readonlyIndexes, writableIndexes }) => sum + writableIndexes.length + readonlyIndexes.length,
      0,
    );
  }

  get accountCount(): number {
    return this.staticKeys.length + this.loadedCount;
  }

  /** The tables to read before `accountKeys`. */
  get tables(): readonly string[] {
    return [...new Set(this.lookups.map(({ table }) => table))];
  }

  /** All accounts, in the order in which instructions and nodes count them. */
  accountKeys(tables: SolanaLookupTables): readonly string[] {
    // The writable entries of every lookup come before the first readonly one, hence two walks
    // over the lookups. With 3 static keys, a lookup with writable 7 and readonly 1, and another
    // with writable 0, index 3 is entry 7 of the first table, index 4 is entry 0 of the second,
    // and index 5 is entry 1 of the first.
    return [
      ...this.staticKeys,
      ...this.lookups.flatMap(({ table, writableIndexes }) => entriesOf(tables, table, writableIndexes)),
      ...this.lookups.flatMap(({ readonlyIndexes, table }) => entriesOf(tables, table, readonlyIndexes)),
    ];
  }

  #checkHeader(readonlySigned: number, readonlyUnsigned: number): void {
    if (new Set(this.staticKeys).size < this.staticKeys.length) {
      throw new SolanaWireFormatException('an account is named twice');
    }
    if (this.requiredSignatures === 0) {
      throw new SolanaWireFormatException('the message names no signer');
    }
    // The payer is the first key, and readonly signers are the last among the signers, so at least
    // one must be left over: of 2 signers, 1 may be readonly, but not both.
    if (readonlySigned >= this.requiredSignatures) {
      throw new SolanaWireFormatException('the fee payer must be writable');
    }
    if (this.requiredSignatures + readonlyUnsigned > this.staticKeys.length) {
      throw new SolanaWireFormatException('the header names more accounts than the message has');
    }
  }

  #checkIndexes(): void {
    const { accountCount } = this;
    if (accountCount > mostAccounts) {
      throw new SolanaWireFormatException('the message names too many accounts');
    }
    for (const { accountIndexes, programIndex } of this.instructions) {
      // Key 0 pays the fee and can't be a program. The limit is the static keys, not
      // `accountCount`, because a program can't come from a lookup table.
      if (programIndex === 0 || programIndex >= this.staticKeys.length) {
        throw new SolanaWireFormatException('an instruction names an invalid program');
      }
      if (accountIndexes.some((index) => index >= accountCount)) {
        throw new SolanaWireFormatException('an instruction names an account the message lacks');
      }
    }
  }
}

export function parseSolanaWireMessage(values: ArrayLike<number>): SolanaMessage {
  if (values.length > longestMessage) {
    throw new SolanaWireFormatException('the message is too long');
  }
  return new SolanaMessage(new SolanaWireReader(values));
}

function keyIn(reader: SolanaWireReader): string {
  return base58.encode(reader.take(keyLength));
}

function lookupIn(reader: SolanaWireReader): SolanaLookup {
  const lookup = {
    table: keyIn(reader),
    writableIndexes: reader.bytes(),
    readonlyIndexes: reader.bytes(),
  };
  if (lookup.writableIndexes.length + lookup.readonlyIndexes.length === 0) {
    throw new SolanaWireFormatException('a lookup table entry loads no accounts');
  }
  return lookup;
}

function entriesOf(tables: SolanaLookupTables, table: string, indexes: Uint8Array): readonly string[] {
  const entries = tables.get(table);
  if (!entries) {
    throw new SolanaWireFormatException(`lookup table ${table} was not read`);
  }
  // The spread makes a plain array first: `map` on a `Uint8Array` would turn the addresses into
  // numbers.
  return [...indexes].map((index) => {
    const entry = entries[index];
    if (entry === undefined) {
      throw new SolanaWireFormatException(`lookup table ${table} has no entry ${index}`);
    }
    return entry;
  });
}
