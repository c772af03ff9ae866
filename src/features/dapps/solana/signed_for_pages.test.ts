import {
  type Address,
  appendTransactionMessageInstruction,
  type Blockhash,
  compileTransaction,
  createNoopSigner,
  createTransactionMessage,
  getTransactionEncoder,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { SignedForPages } from './signed_for_pages';

const newAddress = () => unusedSolanaAddress() as Address;
const wallet = newAddress();
const payee = newAddress();
const friend = newAddress();
const blockhash = newAddress() as string as Blockhash;

function payment(destination: Address, feePayer: Address) {
  const message = appendTransactionMessageInstruction(
    getTransferSolInstruction({ source: createNoopSigner(wallet), destination, amount: 5n }),
    setTransactionMessageLifetimeUsingBlockhash(
      { blockhash, lastValidBlockHeight: 0n },
      setTransactionMessageFeePayer(feePayer, createTransactionMessage({ version: 0 })),
    ),
  );
  return new Uint8Array(getTransactionEncoder().encode(compileTransaction(message)));
}

test('the same payment is known whoever pays its fee', async () => {
  const signed = new SignedForPages(new FakePreferences());
  await signed.add(payment(payee, wallet));
  expect(signed.earlierOf(payment(payee, friend))).toEqual({ blockhash, pays: true });
  expect(signed.earlierOf(payment(friend, wallet))).toBeNull();
});
