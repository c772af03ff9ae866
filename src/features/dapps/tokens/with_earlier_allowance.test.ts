/*
 * Checks that an allowance on top of an earlier one becomes their sum, and that a plain one passes
 * through as the same object, unread.
 */
import { expect, test, vi } from 'vitest';
import { withEarlierAllowance } from './with_earlier_allowance';

test('what comes on top of an allowance is shown with it, also beside coins', async () => {
  // The contract's answer is one word of 64 digits: 7 already allowed, so 5 more make 12.
  const read = vi.fn(async () => `0x${'7'.padStart(64, '0')}`);
  const sets = {
    kind: 'tokenApprove',
    contract: 'token',
    assetId: 'token',
    spender: 'site',
    amount: 5n,
    unlimited: false,
    token: null,
  } as const;
  expect(await withEarlierAllowance(sets, read)).toBe(sets);
  expect(read).not.toHaveBeenCalled();
  const adds = { ...sets, adds: true };
  expect(await withEarlierAllowance(adds, read)).toMatchObject({ amount: 12n });
  const pays = { kind: 'contractCall', callValue: 1n, ofToken: adds } as const;
  expect(await withEarlierAllowance(pays, read)).toMatchObject({ callValue: 1n, ofToken: { amount: 12n } });
});
