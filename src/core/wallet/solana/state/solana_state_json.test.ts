import { expect, test } from 'vitest';
import { isSameOrder, orderOf } from '../../payments/payment_under_way';
import { SolanaState } from './solana_state';
import { solanaStateFromJson, solanaStateToJson } from './solana_state_json';

/** As an earlier version of the app has written it. */
const stored = {
  v: 1,
  address: 'wallet',
  lamports: '123456789012345678901234567890',
  plain: true,
  history: [
    {
      sig: 'one',
      slot: 7,
      time: null,
      payer: true,
      fee: '5000',
      sol: '-1500000',
      setup: '1488440',
      tokens: { mint: '-5' },
      decimals: { mint: 6 },
      plain: true,
      stake: 'unstake',
    },
  ],
  pending: [
    {
      sig: 'two',
      tx: 'AQ==',
      valid: 150,
      sent: 1_700_000_000,
      to: 'stake',
      amount: '9',
      fee: '5000',
      asset: 'solana:native',
      setup: '2282880',
      stake: 'stake',
      vote: 'validator',
    },
  ],
  tokens: [
    {
      address: 'account',
      mint: 'mint',
      owner: 'wallet',
      program: 'program',
      amount: '18446744073709551615',
      decimals: 6,
      frozen: true,
    },
  ],
  stakes: [{ address: 's', lamports: '1', staker: 'a', withdrawer: 'b', stake: '1', from: 3, lockUntil: 9 }],
  epoch: { epoch: 800, slot: 1, slots: 432_000, at: 1_700_000_000_123, pace: 0.4 },
  rewards: { s: '77' },
  rewardsEpoch: 799,
  stakesAt: 1_700_000_000_123,
};

test('what was stored is read and written unchanged, member by member', () => {
  expect(JSON.stringify(solanaStateToJson(solanaStateFromJson(stored)))).toBe(JSON.stringify(stored));
  expect(Object.keys(solanaStateToJson(new SolanaState('wallet', null)))).toEqual([
    'v',
    'address',
    'history',
    'pending',
  ]);
});

test('what an earlier version had under way is known when the same is ordered again', () => {
  const [pending] = stored.pending;
  const payment = { ...pending, to: 'Payee', stake: undefined, vote: undefined };
  const [send] = solanaStateFromJson({ ...stored, pending: [payment] }).pendingSends.values();
  const order = { amount: 10n, asset: { id: 'solana:native' }, destination: 'Payee' };
  expect(isSameOrder(send?.order ?? '', orderOf(order))).toBe(true);
});

test('the file keeps the newest 50 transactions', () => {
  const [row] = stored.history;
  const state = solanaStateFromJson({ ...stored, history: Array(60).fill(row) });
  expect(solanaStateToJson(state).history).toHaveLength(50);
});

test.each([
  ['another version', { v: 2 }],
  ['no pending payments', { pending: undefined }],
  ['a reward as a number', { rewards: { s: 77 } }],
  ['a damaged payment', { pending: [{ sig: 'two' }] }],
  ['a damaged balance', { lamports: 'many' }],
])('%s makes the whole file unreadable', (_case, damage) => {
  expect(() => solanaStateFromJson({ ...stored, ...damage })).toThrow();
});
