/*
 * Checks that a payment which a page had signed is recognised when it is built anew in another
 * form. Each row notes the first transaction, then looks up the second by what it pays and to
 * whom.
 */
import { type Address, createNoopSigner, type Instruction } from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import { getTransferCheckedInstruction, getTransferInstruction } from '@solana-program/token-2022';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { solanaPageTransaction } from '../testing/solana_page_transaction';
import { SignedForPages } from './signed_for_pages';

const newAddress = () => unusedSolanaAddress() as Address;
const wallet = newAddress();
const payee = newAddress();
const friend = newAddress();
const blockhash: string = newAddress();

/**
 * The amount defaults to 5, so that 2 and 3 in two parts add up to the same payment.
 */
const pay = (destination: Address, amount = 5n) =>
  getTransferSolInstruction({ source: createNoopSigner(wallet), destination, amount });
/**
 * The checked transfer puts the mint between source and destination, which moves the payee from
 * place 1 to 2.
 */
const tokens = {
  source: newAddress(),
  destination: newAddress(),
  authority: createNoopSigner(wallet),
  amount: 5n,
};

const transaction = (steps: readonly Instruction[], feePayer = wallet) =>
  solanaPageTransaction({ steps, feePayer, blockhash });

test.each([
  ['by whom its fee is paid', [pay(payee)], [pay(payee)], friend],
  ['in how many parts', [pay(payee)], [pay(payee, 2n), pay(payee, 3n)], wallet],
  [
    'in which words',
    [getTransferInstruction(tokens)],
    [getTransferCheckedInstruction({ ...tokens, mint: newAddress(), decimals: 6 })],
    wallet,
  ],
])('the same payment is known, no matter %s', async (_, first, second, feePayer) => {
  const signed = new SignedForPages(new FakePreferences());
  await signed.add(transaction(first));
  // The hit returns the blockhash noted with the first. Another payee makes another order, hence
  // null.
  expect(signed.earlierBlockhash(transaction(second, feePayer))).toBe(blockhash);
  expect(signed.earlierBlockhash(transaction([pay(friend)]))).toBeNull();
});
