import { expect, test } from 'vitest';
import { isAssociatedTokenAccount } from './is_associated_token_account';
import vectors from './testing/solana_addresses.json';

test('tells the accounts that follow from a wallet from others', () => {
  const { associated, owner } = vectors;
  for (const { address, mint } of associated) {
    expect(isAssociatedTokenAccount(address, mint, owner)).toBe(true);
    expect(isAssociatedTokenAccount(address, mint, mint)).toBe(false);
  }
});
