import { expect, test } from 'vitest';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import { SolanaState } from '../state/solana_state';
import { StakeSteps } from './stake_steps';

const stake: SolanaPendingSend = {
  signature: 'first',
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
  steps.settle(
    new Map([...accounts].map(([address, account]) => [address, { ...account, voter: 'other' }])),
    state,
  );
  expect(steps.isWaiting).toBe(true);
  time.now = 120_000;
  expect(steps.over(state).accounts.size).toBe(0);
  steps.settle(new Map(), state);
  expect(steps.isWaiting).toBe(false);

  steps.noteLanded(stake);
  steps.settle(accounts, state);
  expect(steps.isWaiting).toBe(false);
});

test('of several steps of one stake the latest counts', () => {
  const { state, steps } = start();
  steps.noteLanded(stake);
  state.stakeAccounts = steps.over(state).accounts;
  steps.noteLanded({ ...stake, stakeKind: 'withdraw', signature: 'second', sentAt: 200 });
  state.pendingSends.set('third', { ...stake, stakeKind: 'unstake', signature: 'third', sentAt: 150 });
  expect(steps.over(state).accounts.size).toBe(0);
  state.pendingSends.set('third', { ...stake, stakeKind: 'unstake', signature: 'third', sentAt: 200 });
  expect(steps.over(state).accounts.get('account')?.until).toBe(800);
});

test('what a landed step moved is in the balance once, whichever is read first', () => {
  const { state, steps, time } = start();
  state.lamports = 5_000_000_000n;
  const taken = stake.amount + stake.setup + stake.fee;
  steps.noteSent(stake, state);
  steps.noteLanded(stake);
  expect(steps.unreadLamports(state)).toBe(taken);
  steps.settle(steps.over(state).accounts, state);
  expect(steps.unreadLamports(state)).toBe(taken);
  state.lamports -= taken;
  expect(steps.unreadLamports(state)).toBe(0n);

  const back: SolanaPendingSend = { ...stake, stakeKind: 'withdraw', setup: 0n, voter: null };
  steps.noteSent(back, state);
  steps.noteLanded(back);
  expect(steps.unreadLamports(state)).toBe(back.fee - back.amount);
  time.now = 120_000;
  expect(steps.unreadLamports(state)).toBe(0n);
});
