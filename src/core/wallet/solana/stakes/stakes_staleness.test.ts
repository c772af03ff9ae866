import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import { SolanaDerivedAddresses } from '../solana_derived_addresses';
import { stakeProgram, systemProgram } from '../solana_programs';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import { SolanaState } from '../state/solana_state';
import { SolanaStakes } from './solana_stakes';

const minute = 60_000;
const slotsPerMinute = 150;

/** Stakes over a node that knows one, or none, and counts how often it is asked for them. */
function start({ epochMinutes = 90, hasStake = true } = {}) {
  const clock = new FakeClock();
  const state = new SolanaState(systemProgram, 0n);
  const node = { reads: 0, fails: false };
  const stake = {
    lamports: 1n,
    owner: stakeProgram,
    data: {
      parsed: {
        type: 'initialized',
        info: { meta: { authorized: { staker: 's', withdrawer: systemProgram }, lockup: {} } },
      },
    },
  };
  const answers: Readonly<Record<string, unknown>> = {
    getEpochInfo: { epoch: 800, slotIndex: 0, slotsInEpoch: epochMinutes * slotsPerMinute },
    getStakeMinimumDelegation: { value: 1 },
    getMultipleAccounts: { value: [hasStake ? stake : null] },
  };
  const rpc = {
    url: '',
    request: async () => null,
    async batch(calls: readonly (readonly [string])[]) {
      node.reads += 1;
      if (node.fails) {
        throw new Error('no route');
      }
      return calls.map(([method]) => answers[method]);
    },
  } as unknown as SolanaRpc;
  const access = {
    isClosed: false,
    addresses: new SolanaDerivedAddresses(),
    state: () => state,
    rpc: async () => rpc,
    sideRpc: () => null,
    save: async () => {},
  } as unknown as SolanaAccess;
  const stakes = new SolanaStakes({ access, clock, onNews: () => {} });
  /** Whether a pass that much later reads. */
  const readsAfter = async (pause: number) => {
    clock.advance(pause);
    const { reads } = node;
    await stakes.refreshIfStale();
    await stakes.whenIdle();
    return node.reads > reads;
  };
  return { node, readsAfter, stakes, state };
}

test('passes read the stakes once, at times, and when the epoch ends', async () => {
  const near = start({ epochMinutes: 10 });
  expect([await near.readsAfter(0), await near.readsAfter(10 * minute), await near.readsAfter(1)]).toEqual([
    true,
    false,
    true,
  ]);
  const far = start();
  expect([await far.readsAfter(0), await far.readsAfter(29 * minute), await far.readsAfter(minute)]).toEqual([
    true,
    false,
    true,
  ]);
  const none = start({ hasStake: false });
  expect([await none.readsAfter(0), await none.readsAfter(90 * minute)]).toEqual([true, false]);
});

test('a failed read is made again a minute later, and one for a landed step until it shows', async () => {
  const { node, readsAfter, stakes } = start({ hasStake: false });
  node.fails = true;
  expect([await readsAfter(0), await readsAfter(minute - 1), await readsAfter(1)]).toEqual([
    true,
    false,
    true,
  ]);
  node.fails = false;
  expect(await readsAfter(minute)).toBe(true);
  stakes.noteSettled({ to: 'account', stakeKind: 'stake', voter: 'vote' } as SolanaPendingSend);
  expect([await readsAfter(0), await readsAfter(minute), await readsAfter(minute)]).toEqual([
    true,
    true,
    true,
  ]);
  expect(await readsAfter(minute)).toBe(false);
});

test('whoever asks during a read shares it', async () => {
  const { node, stakes } = start();
  await Promise.all([
    stakes.refreshIfStale(),
    stakes.snapshot({ refresh: true }),
    stakes.snapshot({ refresh: true }),
  ]);
  expect(node.reads).toBe(1);
});
