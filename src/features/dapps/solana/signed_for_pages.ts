import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import { AppLogger } from '#/core/utils/logger';
import { largestShareOf } from '#/core/wallet/payments/largest_share';
import { isSameOrder } from '#/core/wallet/payments/payment_under_way';
import {
  associatedTokenProgram,
  computeBudgetProgram,
  formerMemoProgram,
  isSolanaTokenProgram,
  memoProgram,
  systemProgram,
} from '#/core/wallet/solana/solana_programs';
import { parseSolanaWireTransaction } from '#/core/wallet/solana/wire/solana_wire_transaction';
import { InstructionData } from './effects/instruction_data';

const key = 'solana_signed_for_pages_v1';
/** Nobody approves more while a block still counts. */
const mostKept = 100;

/** A page that builds the same anew names another fee, and writes something else to it. */
const ofTheTry: readonly string[] = [computeBudgetProgram, formerMemoProgram, memoProgram];
/** By the kind of a token's payment, where its payee stands: the second kind names the token, too. */
const tokenPayees: ReadonlyMap<number, number> = new Map([
  [3, 1],
  [12, 2],
]);

/**
 * What pages had signed. Many send it themselves, and one that has lost the answer builds the same anew: then both can
 * arrive. Pages lose it above all when the app ends, so it outlives that.
 */
export class SignedForPages {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** Comes before the signature. Never fails: a full disk is no reason not to sign. */
  async add(transaction: Uint8Array): Promise<void> {
    const { blockhash, id, order } = partsOf(transaction);
    const others = this.#entries.filter((entry) => entry.id !== id);
    const entries = [...others, { blockhash, id, order }].slice(-mostKept);
    try {
      await this.#preferences.setStringList(
        key,
        entries.map((entry) => `${entry.id} ${entry.blockhash} ${entry.order}`),
      );
    } catch (error) {
      AppLogger.w(`What a page had signed could not be noted: ${error}`);
    }
  }

  /** The very same can't arrive twice. */
  has(transaction: Uint8Array): boolean {
    const { id } = partsOf(transaction);
    return this.#entries.some((entry) => entry.id === id);
  }

  /** Of the last one that does the same: as long as the block that it names counts, it can arrive. Null: there was none. */
  earlierBlockhash(transaction: Uint8Array): string | null {
    const { order } = partsOf(transaction);
    return this.#entries.findLast((entry) => isSameOrder(entry.order, order))?.blockhash ?? null;
  }

  get #entries(): readonly SignedTransaction[] {
    return (this.#preferences.getStringList(key) ?? []).map((entry) => {
      const [id = '', blockhash = '', ...order] = entry.split(' ');
      return { id, blockhash, order: order.join(' ') };
    });
  }
}

interface SignedTransaction {
  readonly id: string;
  readonly blockhash: string;
  /** What it does, which nobody can read from it, and how much it pays. */
  readonly order: string;
}

function partsOf(transaction: Uint8Array): SignedTransaction {
  const { message, messageBytes } = parseSolanaWireTransaction(transaction);
  const { instructions, lookups, recentBlockhash, staticKeys } = message;
  const listed = (kind: 'readonlyIndexes' | 'writableIndexes') =>
    lookups.flatMap(({ table, [kind]: indexes }) => Array.from(indexes, (index) => `${table} ${index}`));
  const keys = [...staticKeys, ...listed('writableIndexes'), ...listed('readonlyIndexes')];
  const steps = instructions
    .map(({ accountIndexes, data, programIndex }) => ({
      program: keys[programIndex] ?? '',
      accounts: Array.from(accountIndexes, (index) => keys[index]),
      data,
    }))
    .filter(({ program }) => !ofTheTry.includes(program));
  const told = steps.map(({ accounts, data, program }) => {
    const payment = paymentOf(program, new InstructionData(data));
    // A payment can be written in several ways, and name more accounts, by which its page finds it again.
    const parts = payment ? [accounts[0], accounts[payment.payee]] : [bytesToHex(data), ...accounts];
    return { program, text: [program, ...parts].join(), amount: payment?.amount ?? null };
  });
  const payment = largestPaymentIn(told);
  const paid = payment?.amount ?? told.reduce((sum, { amount }) => sum + (amount ?? 0n), 0n);
  // Somebody else can pay the fee of a payment the next time.
  const texts = payment ? [payment.payee] : [keys[0], ...told.map(({ text }) => text)];
  return {
    id: bytesToHex(sha256(messageBytes)),
    blockhash: recentBlockhash,
    order: `solana ${bytesToHex(sha256(utf8ToBytes(texts.join(' '))))} ${paid}`,
  };
}

interface ToldStep {
  readonly program: string;
  readonly text: string;
  /** Null for what is no payment. */
  readonly amount: bigint | null;
}

/**
 * Who gets most of a transaction that does nothing but pay. The first payment of a token also opens the account for it. Null
 * for what does more.
 */
function largestPaymentIn(steps: readonly ToldStep[]) {
  const shares = steps
    .filter(({ program }) => program !== associatedTokenProgram)
    .map(({ amount, text }) => (amount === null ? null : { payee: text, amount }));
  const paid = shares.filter((share) => share !== null);
  return paid.length === shares.length ? largestShareOf(paid) : null;
}

/** The place of its payee among the accounts, and how much that one gets. Null for what is no payment. */
function paymentOf(program: string, data: InstructionData) {
  if (program === systemProgram && data.uint32(0) === 2) {
    return { payee: 1, amount: data.uint64(4) ?? 0n };
  }
  const payee = isSolanaTokenProgram(program) ? tokenPayees.get(data.byte(0) ?? 0) : undefined;
  return payee === undefined ? null : { payee, amount: data.uint64(1) ?? 0n };
}
