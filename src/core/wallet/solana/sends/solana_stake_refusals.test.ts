/*
 * Runs `solanaStakeRefusal` on one network error per row and checks what people would be told.
 * Rows give the place of the failing instruction as well as its code, because a code's meaning can
 * depend on both the place and the action. `toMatchObject` compares just the fields that a row
 * names.
 */
import { expect, test } from 'vitest';
import type { SolanaStakeAction } from './solana_stake_action';
import { solanaStakeRefusal } from './solana_stake_refusals';

const minimum = 1_000_000_000n;
const open: SolanaStakeAction = {
  kind: 'stake',
  address: 'stake',
  lamports: 1n,
  minimum,
  number: 0,
  vote: 'vote',
  funded: false,
};
/**
 * A funded account moves the later steps on by one: "taken" fails at 3 rather than 2 and "small"
 * at 5 rather than 4, while "poor" stays at 2.
 */
const funded = { ...open, funded: true };
const stop = { kind: 'unstake', address: 'stake' } as const;
const takeBack = { kind: 'withdraw', address: 'stake', lamports: 1n } as const;
/**
 * The network's form for a program's own code: `failedAt(4, 12)` gives `{ InstructionError: [4, {
 * Custom: 12 }] }`.
 */
const failedAt = (place: number, code: number) => ({ InstructionError: [place, { Custom: code }] });

test.each<[string, SolanaStakeAction, unknown, object]>([
  ['opening: taken', open, failedAt(2, 0), { message: 'The stake account address was taken meanwhile' }],
  ['opening: poor', open, failedAt(2, 1), { message: expect.stringContaining('Not enough SOL for this') }],
  ['opening: small', open, failedAt(4, 12), { refusal: 'belowMinimum', amount: minimum }],
  ['funded: taken', funded, failedAt(3, 0), { message: 'The stake account address was taken meanwhile' }],
  ['funded: poor', funded, failedAt(2, 1), { message: expect.stringContaining('Not enough SOL for this') }],
  ['funded: small', funded, failedAt(5, 12), { refusal: 'belowMinimum', amount: minimum }],
  [
    'funded: another place',
    funded,
    failedAt(4, 12),
    { message: expect.stringContaining('refused the stake') },
  ],
  ['rewards', open, failedAt(4, 16), { refusal: 'rewardsPaying' }],
  ['unstaking', stop, failedAt(2, 2), { refusal: 'notNow' }],
  ['locked', takeBack, failedAt(2, 1), { refusal: 'locked' }],
  ['too early', takeBack, { InstructionError: [2, 'InsufficientFunds'] }, { refusal: 'notNow' }],
  ['no fee', stop, 'InsufficientFundsForFee', { message: 'Not enough SOL for the network fee' }],
  ['rent', stop, { InsufficientFundsForRent: { account_index: 0 } }, { side: 'sender', amount: 890_880n }],
  ['account', stop, 'InvalidAccountForFee', { message: 'This Solana account can no longer pay fees' }],
])('the network refuses a step of a stake (%s)', (_case, action, error, refusal) => {
  // Each row gets the same rent minimum, which comes back as the amount in the "rent" row.
  expect(solanaStakeRefusal(error, action, 890_880n)).toMatchObject(refusal);
});
