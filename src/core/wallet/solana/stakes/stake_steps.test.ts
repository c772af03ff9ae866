import { expect, test } from 'vitest';
import { availableLamports } from '../state/solana_holdings';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import { SolanaState } from '../state/solana_state';
import { StakeSteps } from './stake_steps';

const stake: SolanaPendingSend = {
  txId: 'first',
  order: '',
  fate: 'open',
  isUnclear: false,
  landedAt: null,
  transaction: '',
  lastValidHeight: 1,
  sentAt: 100,
  to: 'account',
  amount: 1_000_000_000n,
  fee: 5_000n,
  assetId: 'solana:native',
  setup: 2_282_880n,
  stakeKind: 'stake',
  voter: 'vote',
};

function start() {
  const time = { now: 0 };
  const steps = new StakeSteps(() => time.now);
  const state = new SolanaState('wallet', 0n);
  state.stakeEpoch = { epoch: 800, slot: 0, slots: 1, at: 0, pace: null };
  return { steps, state, time };
}

test('a landed step shows until a read shows it, for two minutes at most', () => {
  const { state, steps, time } = start();
  steps.noteLanded(stake);
  const { accounts, settling } = steps.over(state);
  expect([...settling]).toEqual(['account']);
  expect(accounts.get('account')).toMatchObject({ lamports: 1_002_282_880n, from: 800, until: null });
  steps.settle(new Map([...accounts].map(([address, account]) => [address, { ...account, voter: 'other' }])));
  expect(steps.isWaiting).toBe(true);
  time.now = 120_000;
  expect(steps.over(state).accounts.size).toBe(0);
  steps.settle(new Map());
  expect(steps.isWaiting).toBe(false);

  steps.noteLanded(stake);
  steps.settle(accounts);
  expect(steps.isWaiting).toBe(false);
});

test('of several steps of one stake the latest counts', () => {
  const { state, steps } = start();
  steps.noteLanded(stake);
  state.stakeAccounts = steps.over(state).accounts;
  steps.noteLanded({ ...stake, stakeKind: 'withdraw', txId: 'second', sentAt: 200 });
  state.pendingSends.set('third', { ...stake, stakeKind: 'unstake', txId: 'third', sentAt: 150 });
  expect(steps.over(state).accounts.size).toBe(0);
  state.pendingSends.set('third', { ...stake, stakeKind: 'unstake', txId: 'third', sentAt: 200 });
  expect(steps.over(state).accounts.get('account')?.until).toBe(800);
});

test('what a step moved is in the balance once, whether that was read before it landed or after', () => {
  const { state } = start();
  Object.assign(state, { lamports: 5_000_000_000n, slot: 10 });
  const taken = stake.amount + stake.setup + stake.fee;
  const left = 5_000_000_000n - taken;
  state.pendingSends.set('first', stake);
  expect(availableLamports(state)).toBe(left);
  state.pendingSends.set('first', { ...stake, fate: 'landed', landedAt: 11 });
  expect(availableLamports(state)).toBe(left);
  Object.assign(state, { lamports: left, slot: 11 });
  expect(availableLamports(state)).toBe(left);

  const back: SolanaPendingSend = { ...stake, stakeKind: 'withdraw', setup: 0n, voter: null };
  state.pendingSends.set('second', back);
  expect(availableLamports(state)).toBe(left - back.fee);
  state.pendingSends.set('second', { ...back, fate: 'landed', landedAt: 12 });
  expect(availableLamports(state)).toBe(left - back.fee + back.amount);
});
