/*
 * Replays the transactions in `web_app_tron.json` through the decoder and compares what comes out
 * with what each vector expects. A vector with rows must decode, and its intent is checked twice:
 * as label and text pairs through `rowsOf`, and as the row for the activity. One without rows must
 * be refused with the answer that the page would get. The tests below them vary the first vector,
 * or encode it again with tronweb, to pin the size limit, the order and the signed bytes.
 */
import { type Types, utils } from 'tronweb';
import { expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { tronTransactionId } from '#/core/wallet/tron/tron_transaction';
import vectors from '../testing/web_app_tron.json';
import { decodeTronDappTransaction } from './decode_tron_dapp_transaction';
import { tronDappHistoryRow } from './tron_dapp_history_row';
import { TronDappTxRefusal, tronRefusalAnswer } from './tron_dapp_tx_refusal';
import type { TronTxIntent } from './tron_tx_intent';

/**
 * The vectors bring their own clock, so a transaction's expiration stays ahead of `now` whenever
 * the tests run.
 */
const { now, transactions, wallet } = vectors;
const tokens = vectors.tokens.map((token) => new Asset({ name: token.ticker, ...token }));
const decode = (transaction: unknown) => decodeTronDappTransaction(transaction, { now, tokens, wallet });

const short = (address: string) => `${address.slice(0, 10)}…${address.slice(-6)}`;

/**
 * Without a token nobody knows the decimals, so the amount stays in the contract's smallest units.
 */
function amountOf(amount: bigint, token: Asset | null) {
  return token ? `${atomicToDecimal(amount, token.decimals)} ${token.ticker}` : `${amount} units`;
}

/** As people read it. */
function rowsOf(intent: TronTxIntent): string[][] {
  switch (intent.kind) {
    case 'trxTransfer':
      return [
        ['To', short(intent.to)],
        ['Amount', `${atomicToDecimal(intent.amount, 6)} TRX`],
      ];
    case 'trc10Transfer':
      return [
        ['Token', `TRC-10 token ${intent.tokenId}`],
        ['To', short(intent.to)],
        ['Amount', amountOf(intent.amount, null)],
      ];
    case 'tokenTransfer':
    case 'tokenApprove': {
      const { amount, contract, token } = intent;
      // The contract's address stands in for a missing ticker, and `amountOf` then writes units.
      const first = ['Token', token?.ticker ?? `Unknown token · ${short(contract)}`];
      return intent.kind === 'tokenTransfer'
        ? [first, ['To', short(intent.to)], ['Amount', amountOf(amount, token)]]
        : [
            first,
            ['Spender', short(intent.spender)],
            ['Allowance', intent.unlimited ? 'Unlimited' : amountOf(amount, token)],
          ];
    }
    case 'contractCall':
      // Value and Function are left out for a call without TRX or without a selector. Two
      // hexadecimal digits make one byte of data.
      return [
        ['Contract', short(intent.contract)],
        ...(intent.callValue > 0n ? [['Value', `${atomicToDecimal(intent.callValue, 6)} TRX`]] : []),
        ...(intent.selector ? [['Function', intent.selector]] : []),
        ['Data', `${intent.data.length / 2} bytes`],
      ];
  }
}

// Vectors are split by whether they have `rows`, so each runs in exactly one of the two tables.
test.each(transactions.filter(({ rows }) => rows))('shows $what', ({ records, rows, transaction }) => {
  const { intent } = decode(transaction);
  expect(rowsOf(intent)).toEqual(rows);
  const { amount, assetId, purpose, toSelf } = tronDappHistoryRow(intent, wallet);
  // JSON has no bigint, so the amount is compared as text.
  expect({ amount: `${amount}`, asset: assetId, purpose, toSelf }).toEqual(records);
});

test.each(transactions.filter(({ rows }) => !rows))('refuses $what', ({ code, error, transaction }) => {
  const answer = () => {
    try {
      return decode(transaction);
    } catch (refusal) {
      // Any other error is returned as it is and fails the comparison, so a crash can't pass for a
      // refusal.
      return refusal instanceof TronDappTxRefusal ? tronRefusalAnswer(refusal) : refusal;
    }
  };
  // A vector may leave out its code or message, and then any number or text will do.
  expect(answer()).toEqual({ code: code ?? expect.any(Number), message: error ?? expect.any(String) });
});

const [honest] = transactions;
const described = (honest?.transaction ?? {}) as { readonly raw_data: object };

// The first two cases sit on both sides of the limit: 65,536 bytes are 131,072 digits and get as
// far as the reader, while one byte more is too large, with "0x" not counted. The last names a
// property that plain objects inherit, which a lookup must not take for a contract type.
test.each([
  [
    'as many digits as may be',
    { raw_data_hex: '00'.repeat(65_536) },
    'raw_data_hex is not a TRON transaction',
  ],
  ['two more', { raw_data_hex: `0x${'00'.repeat(65_537)}` }, 'The transaction is too large'],
  ['no digits', { raw_data_hex: '0x' }, 'raw_data_hex is not hex'],
  [
    'a signature that is no list',
    { signature: 'ab' },
    'The transaction is already signed; multi-signature is not supported',
  ],
  [
    'a type that every object has',
    { raw_data: { ...described.raw_data, contract: [{ type: 'constructor', parameter: { value: {} } }] } },
    'raw_data does not describe raw_data_hex',
  ],
])('refuses %s', (_, changes, detail) => {
  expect(() => decode({ ...described, ...changes })).toThrow(detail);
});

test('what a page builds anew is the same order, and what does something else is another', () => {
  // Encodes the changed description again, because `decode` compares the bytes, the txID and
  // `raw_data` before it returns an order. The clone keeps `honest` as it was for the next call.
  const order = (changes: Partial<Types.Transaction['raw_data']>, amount = 1_500_000) => {
    const transaction = structuredClone(honest?.transaction) as unknown as Types.Transaction;
    Object.assign(transaction.raw_data, changes);
    Object.assign(transaction.raw_data.contract[0]?.parameter.value ?? {}, { amount });
    const message = utils.transaction.txJsonToPb(transaction);
    const raw_data_hex = utils.transaction.txPbToRawDataHex(message);
    const txID = utils.transaction.txPbToTxID(message).replace(/^0x/, '');
    return decode({ ...transaction, raw_data_hex, txID }).order;
  };
  // The expiration is 90 seconds ahead, well beyond the five seconds that the decoder asks for.
  const later = { ref_block_bytes: '0102', expiration: now + 90_000, timestamp: now + 30_000 };
  expect(order(later)).toBe(order({}));
  // A single smallest unit more makes another order, even with the same times.
  expect(order(later, 1_500_001)).not.toBe(order({}));
});

test('the wallet gets what it prices and signs', () => {
  const call = transactions.find(({ what }) => what === 'a call with TRX')?.transaction;
  const { raw } = decode(call);
  expect(raw).toMatchObject({
    contract: { type: 'TriggerSmartContract', callValue: 2_500_000n },
    feeLimitSun: expect.any(BigInt),
  });
  // Hashing the returned bytes gives the page's own txID, so they weren't encoded differently on
  // the way.
  expect(tronTransactionId(raw.bytes)).toBe((call as { readonly txID: string }).txID);
});
