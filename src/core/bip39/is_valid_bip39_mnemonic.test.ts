import { expect, test } from 'vitest';
import { isValidBip39Mnemonic } from './is_valid_bip39_mnemonic';
import phraseAccounts from './testing/phrase_accounts.json';

test.each(phraseAccounts)('"$phrase" is valid, but not with another last word', async ({ phrase }) => {
  expect(await isValidBip39Mnemonic(phrase)).toBe(true);
  const [first, ...others] = phrase.split(' ');
  expect(await isValidBip39Mnemonic([first, ...others.slice(0, -1), first].join(' '))).toBe(false);
});
