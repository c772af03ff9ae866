import { expect, test } from 'vitest';
import { isStakeLocked, stakeStatusOf } from './stake_status';

test.each([
  [{ voter: null, from: null, until: null }, 'withdrawable'],
  [{ from: 800, until: null }, 'starting'],
  [{ from: 799, until: null }, 'active'],
  [{ from: 700, until: 800 }, 'unstaking'],
  [{ from: 700, until: 799 }, 'withdrawable'],
  [{ from: 800, until: 800 }, 'withdrawable'],
] as const)('in epoch 800 a stake with %o is %s', (stake, status) => {
  expect(stakeStatusOf({ voter: 'vote', ...stake }, 800)).toBe(status);
});

const at = { epoch: 800, now: 1_800_000_000_999, wallet: 'wallet' };

test.each([
  [{ lockEpoch: 801 }, true],
  [{ lockEpoch: 800, lockUntil: 1_800_000_000 }, false],
  [{ lockUntil: 1_800_000_001 }, true],
  [{ lockEpoch: 801, lockUntil: 1_800_000_001, custodian: 'wallet' }, false],
])('a lock with %o holds: %s', (lock, isLocked) => {
  expect(isStakeLocked({ custodian: null, lockEpoch: 0, lockUntil: 0, ...lock }, at)).toBe(isLocked);
});
