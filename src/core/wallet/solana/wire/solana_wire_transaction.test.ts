import {
  AccountRole,
  type Address,
  appendTransactionMessageInstruction,
  type Blockhash,
  compileTransaction,
  compressTransactionMessageUsingAddressLookupTables,
  createTransactionMessage,
  getTransactionEncoder,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '../../../address/codecs/unused_solana_address';
import { parseSolanaLookupTable } from './parse_solana_lookup_table';
import { readsAsSolanaTransaction } from './reads_as_solana_transaction';
import { SolanaWireFormatException, SolanaWireReader } from './solana_wire_reader';
import { parseSolanaWireTransaction } from './solana_wire_transaction';

/**
 * A blockhash is 32 bytes in base58 too, so an address can serve as one.
 */
const [payer, cosigner, program, table, blockhash] = Array.from({ length: 5 }, unusedSolanaAddress) as [
  Address,
  Address,
  Address,
  Address,
  Address,
];
const entries = Array.from({ length: 4 }, unusedSolanaAddress) as Address[];

/** Both sign, and two of the accounts come from the table. */
function transactionBytes(version: 0 | 'legacy'): Uint8Array {
  // Entry 1 is only read, entry 3 is written. `accountKeys` puts the written one first, so a
  // mix-up of the two groups would show. The defaults are there for the type checker; with four
  // entries they don't apply.
  const [, read = program, , written = program] = entries;
  const message = appendTransactionMessageInstruction(
    {
      programAddress: program,
      accounts: [
        { address: cosigner, role: AccountRole.READONLY_SIGNER },
        { address: read, role: AccountRole.READONLY },
        { address: written, role: AccountRole.WRITABLE },
      ],
      data: Uint8Array.of(7, 8),
    },
    setTransactionMessageLifetimeUsingBlockhash(
      { blockhash: blockhash as string as Blockhash, lastValidBlockHeight: 0n },
      setTransactionMessageFeePayer(payer, createTransactionMessage({ version: 0 })),
    ),
  );
  const compiled = compileTransaction(
    version === 0
      ? compressTransactionMessageUsingAddressLookupTables(message, { [table]: entries })
      : { ...message, version: 'legacy' as const },
  );
  return new Uint8Array(getTransactionEncoder().encode(compiled));
}

test.each([0, 'legacy'] as const)(
  'a transaction of version %s says what another library wrote',
  (version) => {
    const transaction = parseSolanaWireTransaction(transactionBytes(version));
    const { message } = transaction;
    expect([message.signers, message.recentBlockhash]).toEqual([[payer, cosigner], blockhash]);
    expect(message.tables).toEqual(version === 0 ? [table] : []);
    // Without lookups the map goes unused, so the same expectations hold for both forms: 3 static
    // keys and 2 loaded ones, or 5 static ones.
    const keys = message.accountKeys(new Map([[table, entries]]));
    const [instruction] = message.instructions;
    expect(message.staticKeys[instruction?.programIndex ?? 0]).toBe(program);
    expect([...(instruction?.accountIndexes ?? [])].map((index) => keys[index])).toEqual([
      cosigner,
      entries[1],
      entries[3],
    ]);
    expect(keys).toHaveLength(message.accountCount);
  },
);

test('a signature goes into its own place', () => {
  const transaction = parseSolanaWireTransaction(transactionBytes(0));
  const signature = new Uint8Array(64).fill(9);
  expect(transaction.slotOf(program)).toBeNull();
  const signed = parseSolanaWireTransaction(transaction.withSignature(1, signature));
  // The message begins at 1 + 2 * 64 = 129, so slot 1 is written at 129 - 64 = 65. Slot 0 keeps
  // its zeros, which count as no signature.
  expect(signed.signatures).toEqual([new Uint8Array(64), signature]);
  expect(signed.messageBytes).toEqual(transaction.messageBytes);
  expect(signed.isSigned).toBe(false);
  expect(parseSolanaWireTransaction(signed.withSignature(0, signature)).isSigned).toBe(true);
  expect(() => transaction.withSignature(2, signature)).toThrow(RangeError);
});

// The first case spends a second byte on zero bits. The second comes to 127 + 127 * 128 + 7 *
// 16384 = 131071, above 65535. In the third, the fourth byte isn't even read, since three have to
// do.
test.each([
  [[0x80, 0x00], 'a length is not canonical'],
  [[0xff, 0xff, 0x07], 'a length is too large'],
  [[0x80, 0x80, 0x80, 0x01], 'a length is too long'],
  [[0x80], 'the bytes end early'],
  [[256], 'not a byte'],
])('the length %j is refused', (values, message) => {
  expect(() => new SolanaWireReader(values).shortVec()).toThrow(new SolanaWireFormatException(message));
});

test('the largest length is read', () => {
  // 127 + 127 * 128 + 3 * 16384 = 65535.
  expect(new SolanaWireReader([0xff, 0xff, 0x03]).shortVec()).toBe(0xffff);
});

test('each kind of damage is named', () => {
  const bytes = transactionBytes('legacy');
  const header = 1 + 2 * 64;
  // Three header bytes and the number of keys lie between.
  const keys = header + 4;
  const changed = (place: number, value: number) => bytes.with(place, value);
  const refusalOf = (values: ArrayLike<number>) => {
    try {
      parseSolanaWireTransaction(values);
      return null;
    } catch (error) {
      // Any other error comes back whole, so that it shows up in the comparison instead of passing
      // for a refusal.
      return error instanceof SolanaWireFormatException ? error.message : error;
    }
  };
  const twice = bytes.slice();
  twice.copyWithin(keys, keys + 32, keys + 64);
  // Unchanged, the header says 2 signers, 1 of them readonly, and 2 more readonly accounts, among
  // 5 keys. With 1 signer none is left writable, which is found before the signatures are counted
  // against the signers. The last two changes lie behind the keys, the blockhash and the number of
  // instructions: they hit the program index and the first account index, where 5 is one past the
  // end.
  expect(
    [
      new Uint8Array(1233),
      changed(header, 0x81),
      changed(header, 0),
      changed(header + 1, 2),
      changed(header + 2, 4),
      twice,
      Uint8Array.of(...bytes, 0),
      bytes.slice(0, -1),
      changed(header, 1),
      changed(keys + 5 * 32 + 32 + 1, 0),
      changed(keys + 5 * 32 + 32 + 3, 5),
    ].map(refusalOf),
  ).toEqual([
    'the transaction is 1233 bytes; the network takes at most 1232',
    'version 1 transactions are not supported',
    'the message names no signer',
    'the fee payer must be writable',
    'the header names more accounts than the message has',
    'an account is named twice',
    'bytes follow the message',
    'the bytes end early',
    'the fee payer must be writable',
    'an instruction names an invalid program',
    'an instruction names an account the message lacks',
  ]);
});

test('nothing that may be a transaction is signed as a message', () => {
  const bytes = transactionBytes(0);
  const { messageBytes } = parseSolanaWireTransaction(bytes);
  const text = new TextEncoder().encode('é'.repeat(50));
  // Neither a message that the parser takes, as 0x81 stands for version 1, nor text, as 0xff
  // doesn't occur in UTF-8.
  const later = text.with(99, 0xff).with(0, 0x81);
  expect([bytes, messageBytes, later].map(readsAsSolanaTransaction)).toEqual([true, true, true]);
  const plain = [text, later.with(0, 0xff), later.slice(0, 64), new TextEncoder().encode('Sign in')];
  expect(plain.map(readsAsSolanaTransaction)).toEqual([false, false, false, false]);
});

test('a lookup table is told from other accounts', () => {
  // 56 bytes that begin with a 1, then a single address of 32 bytes.
  const table = new Uint8Array(56 + 32).fill(1, 56).with(0, 1);
  expect(parseSolanaLookupTable(table)).toHaveLength(1);
  expect(parseSolanaLookupTable(table.slice(0, 56))).toEqual([]);
  // An address cut off after one byte, another first byte, and no bytes.
  for (const data of [table.slice(0, 57), table.with(0, 2), new Uint8Array()]) {
    expect(() => parseSolanaLookupTable(data)).toThrow('not a lookup table');
  }
});
