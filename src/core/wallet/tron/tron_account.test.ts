/*
 * Checks key derivation, transaction building and signing against stored vectors. Comparing exact
 * bytes and signatures works because signing is deterministic: the same key and digest give the
 * same signature. A change in field order or encoding therefore shows up as a failed comparison.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { tronAddressOf } from '../../address/codecs/tron_address';
import phraseAccounts from '../../bip39/testing/phrase_accounts.json';
import vectors from './testing/tron_signatures.json';
import { TronAccount } from './tron_account';
import { tronAccountKey } from './tron_account_key';
import { buildTronTransaction } from './tron_transaction';

const account = new TronAccount(hexToBytes(vectors.privateKey));
/**
 * The vectors hold addresses as hexadecimal with the network prefix in front, which has to go
 * before encoding. The default covers fields that a vector of the other type lacks.
 */
const addressOf = (hex = '') => tronAddressOf(hexToBytes(hex).subarray(1));

test.each(phraseAccounts)('the account of "$phrase", "$passphrase"', async ({ passphrase, phrase, tron }) => {
  const { base58 } = new TronAccount(await tronAccountKey({ mnemonic: phrase, passphrase }));
  expect(base58).toBe(tron.address);
});

test.each(vectors.transactions)('builds and signs $id', ({ value, ...transaction }) => {
  // The block time is counted back from the expected expiration, as the builder is expected to add
  // 300,000 ms to it. A null fee limit is left out altogether, since a limit of zero is not the
  // same input as none.
  const raw = buildTronTransaction({
    owner: addressOf(value.owner_address),
    contract:
      transaction.type === 'TransferContract'
        ? { type: 'TransferContract', to: addressOf(value.to_address), amount: BigInt(value.amount ?? 0) }
        : {
            type: 'TriggerSmartContract',
            contract: addressOf(value.contract_address),
            data: hexToBytes(value.data ?? ''),
            callValue: BigInt(value.call_value ?? 0),
          },
    block: {
      number: 0x1a2b,
      timestampMs: transaction.expiration - 300_000,
      refBlockBytes: hexToBytes(transaction.ref_block_bytes),
      refBlockHash: hexToBytes(transaction.ref_block_hash),
    },
    timestampMs: transaction.timestamp,
    ...(transaction.fee_limit !== null && { feeLimitSun: BigInt(transaction.fee_limit) }),
  });
  // The bytes are compared before the signature, so an encoding mistake shows as such and not just
  // as a wrong id.
  expect(bytesToHex(raw.bytes)).toBe(transaction.raw);
  const { signature, txId } = account.sign(raw);
  expect([txId, bytesToHex(signature)]).toEqual([transaction.id, transaction.signature]);
});

test.each(vectors.messages)('signs the message "$message"', ({ message, signature }) => {
  expect(account.signMessageV2(utf8ToBytes(message))).toBe(signature);
});
