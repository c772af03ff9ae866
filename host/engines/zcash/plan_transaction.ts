/*
 * Chooses which notes pay for a payment, and works out the fee and the change. Single pools are
 * tried from newest to oldest, then all notes together; in each try the largest notes are added
 * one by one until a plan comes out. Nothing is kept between calls and no argument is changed.
 */
import type { ZcashPool } from '#/platform/engines/zcash_calls';
import { sumOf } from './ledger';
import type { Output } from './transaction';
import type { Note } from './wallet_view';

const actionFee = 5_000n;
/**
 * Even one input and one output cost 10,000.
 */
const fewestActions = 2;
const newestFirst: readonly ZcashPool[] = [3, 2, 1, 0];

export interface PlannedTransaction {
  readonly inputs: readonly Note[];
  readonly outputs: readonly Output[];
  readonly fee: bigint;
}

interface PaymentPlanOrder {
  /** Those that can be spent. */
  readonly notes: readonly Note[];
  /**
   * With `isFeeFromAmount`, its amount still includes the fee, and the planned output gets less.
   */
  readonly payment: Output;
  readonly isFeeFromAmount: boolean;
  /** Where it goes, by the newest pool that pays. */
  readonly changeOf: (pool: ZcashPool) => Output;
}

/** Null without enough money. One pool pays alone where it can: that tells others the least. */
export function planTransaction({ notes, ...order }: PaymentPlanOrder): PlannedTransaction | null {
  const largestFirst = notes.toSorted((one, other) => Number(other.amount - one.amount));
  for (const pool of newestFirst) {
    const plan = planFrom(
      largestFirst.filter((note) => note.pool === pool),
      order,
    );
    if (plan) {
      return plan;
    }
  }
  return planFrom(largestFirst, order);
}

/** As ZIP 317 has it. */
export function networkFee(inputs: readonly PoolPart[], outputs: readonly PoolPart[]): bigint {
  // In a pool, an input and an output share an action, so the larger count decides.
  const actions = newestFirst.reduce<number>((sum, pool) => {
    const countIn = (parts: readonly PoolPart[]) => parts.filter((part) => part.pool === pool).length;
    return sum + Math.max(countIn(inputs), countIn(outputs));
  }, 0);
  return actionFee * BigInt(Math.max(actions, fewestActions));
}

interface PoolPart {
  readonly pool: ZcashPool;
}

function planFrom(notes: readonly Note[], order: Omit<PaymentPlanOrder, 'notes'>): PlannedTransaction | null {
  // The fee is worked out anew for each count, since another note can raise it. Without notes the
  // result is null.
  for (let count = 1; count <= notes.length; count++) {
    const plan = planWith(notes.slice(0, count), order);
    if (plan) {
      return plan;
    }
  }
  return null;
}

function planWith(
  inputs: readonly Note[],
  { changeOf, isFeeFromAmount, payment }: Omit<PaymentPlanOrder, 'notes'>,
): PlannedTransaction | null {
  const total = sumOf(inputs);
  const left = total - payment.amount;
  const pay = (fee: bigint, change: readonly Output[]): PlannedTransaction | null => {
    const amount = isFeeFromAmount ? payment.amount - fee : payment.amount;
    return amount > 0n ? { inputs, outputs: [{ ...payment, amount }, ...change], fee } : null;
  };
  const leastFee = networkFee(inputs, [payment]);
  // Below zero when the notes don't cover the amount, so that case ends here too.
  if (left < (isFeeFromAmount ? 0n : leastFee)) {
    return null;
  }
  const pool = newestFirst.find((one) => inputs.some((input) => input.pool === one)) ?? 0;
  const change = changeOf(pool);
  const fee = networkFee(inputs, [payment, change]);
  // With a note of 60,000, an amount of 50,000 and the fee taken from it, 10,000 comes back and
  // 40,000 arrives.
  const changeAmount = isFeeFromAmount ? left : left - fee;
  if (changeAmount > 0n) {
    return pay(fee, [{ ...change, amount: changeAmount }]);
  }
  // What is left is too little to come back: the miners get it.
  return pay(isFeeFromAmount ? leastFee : left, []);
}
