/*
 * Runs `withEarlierAllowance` against a wallet that answers each contract call with 7, and checks
 * when this is added to the amount asked for.
 */
import { expect, test, vi } from 'vitest';
import vectors from '../testing/web_app_tron.json';
import type { TronCall } from './tron_dapp_wallet';
import { withEarlierAllowance } from './with_earlier_allowance';

test('what comes on top of an allowance is shown with it, also beside TRX', async () => {
  // 64 hexadecimal digits make one word of 32 bytes, the form in which a contract returns a
  // number.
  const callContract = vi.fn(async () => ({ resultHex: '7'.padStart(64, '0') }));
  const { wallet: address } = vectors;
  const call = { address, requireCurrent() {}, wallet: { callContract } } as unknown as TronCall;
  const contract = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
  const allowance = { contract, spender: address, amount: 5n, unlimited: false, token: null };
  const sets = { kind: 'tokenApprove', ...allowance } as const;
  // `toBe` wants the very same object: an approval that replaces the earlier one needs no question
  // to the chain.
  expect(await withEarlierAllowance(call, sets)).toBe(sets);
  expect(callContract).not.toHaveBeenCalled();
  const adds = { ...sets, adds: true };
  // 5 asked for now and 7 from before make 12.
  expect(await withEarlierAllowance(call, adds)).toMatchObject({ amount: 12n });
  const pays = {
    kind: 'contractCall',
    contract,
    callValue: 1n,
    selector: null,
    data: '',
    ofToken: adds,
  } as const;
  expect(await withEarlierAllowance(call, pays)).toMatchObject({ callValue: 1n, ofToken: { amount: 12n } });
});
