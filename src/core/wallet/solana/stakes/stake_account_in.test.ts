import { expect, test } from 'vitest';
import { parseJson } from '../../../utils/parse_json';
import { writeJson } from '../../../utils/write_json';
import { stakeProgram, systemProgram } from '../solana_programs';
import { SolanaState } from '../state/solana_state';
import { solanaStateFromJson, solanaStateToJson } from '../state/solana_state_json';
import { stakeAccountIn } from './stake_account_in';

const never = '18446744073709551615';

function valueWith({ delegation = {}, lockup = {}, type = 'delegated' }): unknown {
  return {
    lamports: 1_002_282_880n,
    owner: stakeProgram,
    data: {
      parsed: {
        type,
        info: {
          meta: {
            authorized: { staker: 'staker', withdrawer: 'wallet' },
            lockup: { custodian: systemProgram, epoch: 0, unixTimestamp: 0, ...lockup },
          },
          stake: {
            delegation: {
              voter: 'vote',
              stake: '1000000000',
              activationEpoch: '800',
              deactivationEpoch: never,
              ...delegation,
            },
          },
        },
      },
    },
  };
}

test('epochs come as texts, and the highest number means never', () => {
  expect(stakeAccountIn('a', valueWith({}))).toEqual({
    address: 'a',
    lamports: 1_002_282_880n,
    staker: 'staker',
    withdrawer: 'wallet',
    voter: 'vote',
    stake: 1_000_000_000n,
    from: 800,
    until: null,
    lockEpoch: 0,
    lockUntil: 0,
    custodian: null,
  });
  expect(stakeAccountIn('a', valueWith({ delegation: { deactivationEpoch: '801' } }))?.until).toBe(801);
  expect(stakeAccountIn('a', valueWith({ delegation: { stake: '1.5' } }))).toBeNull();
  expect(stakeAccountIn('a', valueWith({ type: 'uninitialized' }))).toBeNull();
});

test('a stake that a stranger locked for ever leaves the stored state readable', () => {
  const lockup = { epoch: 2n ** 64n - 1n, unixTimestamp: 2n ** 63n - 1n, custodian: 'stranger' };
  const account = stakeAccountIn('a', valueWith({ lockup }));
  const state = new SolanaState('wallet', 1n);
  state.stakeAccounts = new Map(account ? [['a', account]] : []);
  const stored = solanaStateFromJson(parseJson(writeJson(solanaStateToJson(state))));
  expect(stored.stakeAccounts.get('a')).toEqual(account);
});
