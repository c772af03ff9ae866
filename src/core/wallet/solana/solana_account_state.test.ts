/*
 * Checks that a balance which isn't a whole number from 0 up to 64 bits is refused, despite a
 * valid owner.
 */
import { expect, test } from 'vitest';
import { SolanaAccountState } from './solana_account_state';
import { systemProgram } from './solana_programs';

test.each([-1, 1e300, 1.5, '5', null])('an account that holds %o lamports is none', (lamports) => {
  expect(() => SolanaAccountState.fromValue({ lamports, owner: systemProgram })).toThrow(
    'not a Solana account',
  );
});
