import { ed25519 } from '@noble/curves/ed25519.js';
import { keccak256 } from '#/core/crypto/keccak256';
import { messageOf } from '../storage_message';

const { Point } = ed25519;
const order = 2n ** 252n + 27742317777372353535851937790883648493n;
/** The point that amounts are hidden with. */
const amountBase = Point.fromHex('8b655970153799af2aeadc9ff1add0ea6c7251d54154cfa92c173a0dd39c1f94');

export const key = (fill: number) => Buffer.alloc(32, fill);
export const bytes = (...parts: readonly (number | Uint8Array)[]) =>
  Buffer.concat(parts.map((part) => (typeof part === 'number' ? Uint8Array.of(part) : part)));
export const hashOf = (...parts: readonly (number | Uint8Array)[]) => Buffer.from(keccak256(bytes(...parts)));
/** The members of a message without what comes before them. */
export const section = (...members: Parameters<typeof messageOf>[0]) => messageOf(members).subarray(9);

export function varint(value: number | bigint): Buffer {
  const groups: number[] = [];
  let rest = BigInt(value);
  for (; rest > 127n; rest >>= 7n) {
    groups.push(Number(rest & 127n) | 128);
  }
  return bytes(...groups, Number(rest));
}

export interface MadeOutput {
  readonly key: Uint8Array;
  /** Null: as before 2022. */
  readonly tag: number | null;
  readonly hiddenAmount: Uint8Array;
  readonly commitment: Uint8Array;
}

export interface MadeTransaction {
  readonly hash: Buffer;
  /** Without its signatures, as wallets ask for it. */
  readonly blob: Buffer;
  readonly outputs: number;
}

/** As a library's wallet tells it. */
export interface SpentCoin {
  getKeyImage(): { getHex(): string };
  /** Its number among all outputs of the chain. */
  getIndex(): number;
}

interface TransactionOrder {
  readonly spends?: readonly SpentCoin[];
  readonly outputs: readonly MadeOutput[];
  readonly extra: Uint8Array;
  /** From which block on its coins can be spent, or from which second on when it is larger. */
  readonly unlockTime?: number;
}

/** A wallet as those who pay it know it, and as it finds its coins. */
export class MadeWallet {
  readonly #viewKey: bigint;
  readonly #spendKeys: readonly string[];

  /** `spendKeys`: the public ones of its addresses. */
  constructor(viewKey: string, spendKeys: readonly string[]) {
    this.#viewKey = numberOf(Buffer.from(viewKey, 'hex'));
    this.#spendKeys = spendKeys;
  }

  /** An output that is the wallet's because of this key of its transaction. */
  output(
    transactionKey: Uint8Array,
    index: number,
    amount: number,
    address = 0,
    isTagged = true,
  ): MadeOutput {
    const product = Point.fromBytes(transactionKey).multiply(this.#viewKey).multiply(8n).toBytes();
    const secret = numberOf(hashOf(product, varint(index)));
    const secretBytes = Buffer.from(secret.toString(16).padStart(64, '0'), 'hex').reverse();
    const mask = numberOf(hashOf(Buffer.from('commitment_mask'), secretBytes));
    const hiddenAmount = Buffer.alloc(8);
    hiddenAmount.writeBigUInt64LE(
      BigInt(amount) ^ hashOf(Buffer.from('amount'), secretBytes).readBigUInt64LE(),
    );
    return {
      key: Point.fromHex(this.#spendKeys[address] ?? '')
        .add(Point.BASE.multiply(secret))
        .toBytes(),
      tag: isTagged ? (hashOf(Buffer.from('view_tag'), product, varint(index))[0] ?? 0) : null,
      hiddenAmount,
      commitment: Point.BASE.multiply(mask)
        .add(amountBase.multiply(BigInt(amount)))
        .toBytes(),
    };
  }
}

export function transactionKey(seed: number): Uint8Array {
  return Point.BASE.multiply(BigInt(seed) + 1n).toBytes();
}

/** Somebody else's. */
export function strangeOutput(seed: number, isTagged = true): MadeOutput {
  const fill = hashOf(varint(seed));
  return {
    key: transactionKey(fill.readUInt32LE()),
    tag: isTagged ? (fill[5] ?? 0) : null,
    hiddenAmount: fill.subarray(0, 8),
    commitment: fill,
  };
}

export function madeTransaction({
  spends = [],
  outputs,
  extra,
  unlockTime = 0,
}: TransactionOrder): MadeTransaction {
  const inputs = spends.map((coin) =>
    input(coin.getIndex(), Buffer.from(coin.getKeyImage().getHex(), 'hex')),
  );
  // One of a stranger makes sure that no two transactions are the same.
  inputs.push(input(7, hashOf(extra, outputs.length)));
  const prefix = bytes(
    ...[2, varint(unlockTime), varint(inputs.length), ...inputs],
    ...[varint(outputs.length), ...outputs.map(writeOutput)],
    ...[varint(extra.length), extra],
  );
  const isTagged = outputs.every(({ tag }) => tag !== null);
  const signature = bytes(
    ...[isTagged ? 6 : 5, varint(30_000_000)],
    ...outputs.map(({ hiddenAmount }) => hiddenAmount),
    ...outputs.map(({ commitment }) => commitment),
  );
  const hash = hashOf(hashOf(prefix), hashOf(signature), prunableHash);
  return { hash, blob: bytes(prefix, signature), outputs: outputs.length };
}

/** Nobody can tell whether it is that output or the one after it that is spent. */
const input = (output: number, keyImage: Uint8Array) => bytes(2, 0, 2, varint(output), 1, keyImage);

interface Payment {
  readonly amount: number;
  readonly address?: number;
  readonly spends?: readonly SpentCoin[];
  readonly unlockTime?: number;
  readonly isTagged?: boolean;
  /** Each output has a key of its own, as when subaddresses are paid with others. */
  readonly hasKeyEach?: boolean;
}

/** Its amount tells it from others. */
export function payTo(
  wallet: MadeWallet,
  { amount, address = 0, isTagged, hasKeyEach = false, ...order }: Payment,
): MadeTransaction {
  const own = transactionKey(amount);
  return madeTransaction({
    ...order,
    outputs: [strangeOutput(amount, isTagged), wallet.output(own, 1, amount, address, isTagged)],
    extra: hasKeyEach ? bytes(1, transactionKey(0), 4, 2, transactionKey(1), own) : bytes(1, own),
  });
}

export const prunableHash = key(0);

export function writeOutput({ key: outputKey, tag }: MadeOutput): Buffer {
  return tag === null ? bytes(0, 2, outputKey) : bytes(0, 3, outputKey, tag);
}

const numberOf = (value: Uint8Array) => BigInt(`0x${Buffer.from(value).reverse().toString('hex')}`) % order;
