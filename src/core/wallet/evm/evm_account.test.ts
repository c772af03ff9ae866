import { hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import phraseAccounts from '../../bip39/testing/phrase_accounts.json';
import { callDataBytes } from '../accounts/erc20_call_data';
import { EvmAccount } from './evm_account';
import { evmAccountKey } from './evm_account_key';
import { recoverPersonalSignSigner } from './recover_personal_sign_signer';
import vectors from './testing/ethereum_signatures.json';

const account = new EvmAccount(hexToBytes(vectors.privateKey.slice(2)));

test.each(phraseAccounts)('the account of "$phrase", "$passphrase"', async (vector) => {
  const { ethereum, passphrase, phrase: mnemonic } = vector;
  const { address } = new EvmAccount(await evmAccountKey({ mnemonic, passphrase }));
  expect(address).toBe(ethereum.address);
});

test.each(vectors.transactions)('signs transaction $nonce', ({ hash, signed, ...fields }) => {
  const transaction = account.signEip1559({
    to: fields.to,
    data: callDataBytes(fields.data),
    gasLimit: BigInt(fields.gasLimit),
    maxFeePerGas: BigInt(fields.maxFeePerGas),
    maxPriorityFeePerGas: BigInt(fields.maxPriorityFeePerGas),
    nonce: BigInt(fields.nonce),
    value: BigInt(fields.value),
  });
  expect(transaction).toEqual({ raw: signed, hash });
});

test('no node can make it pay an absurd fee', () => {
  const fields = {
    data: new Uint8Array(),
    gasLimit: 21_000n,
    maxPriorityFeePerGas: 1n,
    nonce: 0n,
    value: 0n,
  };
  const { address: to } = account;
  expect(() => account.signEip1559({ ...fields, to, maxFeePerGas: 20_000n * 10n ** 9n })).toThrow();
});

test.each(vectors.personalMessages)('signs the message $message', ({ hash, message, signature }) => {
  const bytes = callDataBytes(message);
  expect(account.signPersonalMessage(bytes)).toBe(signature);
  expect(account.signDigest(callDataBytes(hash))).toBe(signature);
  expect(recoverPersonalSignSigner(bytes, callDataBytes(signature))).toBe(account.address);
  expect(recoverPersonalSignSigner(bytes, callDataBytes(signature).subarray(1))).toBeNull();
  expect(recoverPersonalSignSigner(new Uint8Array(9), callDataBytes(signature))).not.toBe(account.address);
});

test('a digest has 32 bytes', () => {
  expect(() => account.signDigest(new Uint8Array(31))).toThrow('digest must be exactly 32 bytes: 31');
});
