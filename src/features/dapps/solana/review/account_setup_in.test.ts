/*
 * Feeds accountSetupIn short made-up lists of effects with one final balance, and checks how many
 * lamports count as setup.
 */
import { expect, test } from 'vitest';
import { systemProgram, tokenProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaEffect } from '../effects/solana_effect';
import { accountSetupIn } from './account_setup_in';

/**
 * Unchanged, it counts in full; a case overrides just the field that it is about.
 */
const opening = (changes: object = {}): SolanaEffect => ({
  kind: 'createAccount',
  source: 'wallet',
  newAccount: 'account',
  lamports: 10n,
  owner: tokenProgram,
  ...changes,
});

// Two openings of 10 make 20 paid, but 10 are left, so 10 count. A billion paid and left is cut to
// 2,700,000.
test.each([
  ['a new account', [opening()], 10n, 10n],
  ['one that had some SOL already', [opening()], 15n, 10n],
  ['one that was emptied on the way', [opening(), opening()], 10n, 10n],
  ['one with more in it than it needs', [opening({ lamports: 10n ** 9n })], 10n ** 9n, 2_700_000n],
  ['one that a stranger pays for', [opening({ source: 'stranger' })], 10n, 0n],
  ["a stranger's account", [opening({ newAccount: 'another' })], 10n, 0n],
  ["another program's account", [opening({ owner: systemProgram })], 10n, 0n],
])('%s', (_, effects, balance, setup) => {
  const ownAccounts = new Map([['account', balance]]);
  expect(accountSetupIn(effects, { ownAccounts, wallet: 'wallet' })).toBe(setup);
});
