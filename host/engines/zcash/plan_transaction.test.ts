/*
 * Each row gives the notes, the amount, and the inputs and fee that the plan must have. The
 * payment goes to pool 3 with its fee on top, and the last check holds that inputs equal outputs
 * plus fee.
 */
import { expect, test } from 'vitest';
import type { ZcashPool } from '#/platform/engines/zcash_calls';
import { sumOf } from './ledger';
import { planTransaction } from './plan_transaction';
import type { Note } from './wallet_view';

const partOf = (pool: ZcashPool, amount: bigint) => ({ pool, amount, owner: '', address: '', memo: '' });

/** Notes as "pool:amount". */
const notesOf = (texts: string): Note[] =>
  texts.split(' ').map((id) => {
    const [pool, amount = ''] = id.split(':');
    // The text is also the id, so the chosen inputs can be compared as text, order included.
    const details = { id, height: 1, isLocked: false, isFromMigration: false };
    return { ...partOf(Number(pool) as ZcashPool, BigInt(amount)), ...details };
  });

// In the first row pool 2 has one input and pool 3 two outputs: three actions, 15,000.
test.each([
  ['the newest pool that can pay does it alone', '3:20000 1:90000 2:80000', 50_000n, '2:80000', 15_000n],
  ['several pay together when none can', '3:40000 0:40000', 50_000n, '3:40000 0:40000', 15_000n],
  [
    'the largest notes come first, and no more than needed',
    '3:9 3:70000 3:60000',
    100_000n,
    '3:70000 3:60000',
    10_000n,
  ],
  ['what is too little to come back goes to the fee', '2:62000', 50_000n, '2:62000', 12_000n],
  ['nothing comes back when all is spent', '3:60000', 50_000n, '3:60000', 10_000n],
])('%s', (_, notes, amount, inputs, fee) => {
  // Change from pool 2 goes to pool 3, so it adds an action there.
  const changeOf = (pool: ZcashPool) => partOf(pool === 2 ? 3 : pool, 0n);
  const order = { payment: partOf(3, amount), changeOf };
  const plan = planTransaction({ ...order, notes: notesOf(notes), isFeeFromAmount: false });
  expect(plan?.inputs.map(({ id }) => id).join(' ')).toBe(inputs);
  expect(plan?.fee).toBe(fee);
  expect(plan?.outputs[0]?.amount).toBe(amount);
  expect(sumOf(plan?.inputs ?? [])).toBe(sumOf(plan?.outputs ?? []) + fee);
});
