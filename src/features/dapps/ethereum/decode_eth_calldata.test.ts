/*
 * Checks how the data of an Ethereum call becomes an intent, and how that intent reads to a person
 * and enters the history. Shared vectors bring transactions with the rows and records expected of
 * them; the other tests put call data together by hand, as a four-byte selector and words of 32
 * bytes. They settle whose tokens leave, when an allowance has no limit, which surplus or
 * misplaced bytes make a call odd, and at which address Permit2 is believed.
 */
import { expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import vectors from '../testing/web_app_ethereum.json';
import { decodeEthCalldata, type EthTxIntent } from './decode_eth_calldata';
import { historyRowFor } from './history_row_for';

const tokens = vectors.tokens.map((token) => new Asset({ name: token.ticker, ...token }));

const short = (address: string) => `${address.slice(0, 10)}…${address.slice(-6)}`;
const ether = (value: bigint) => `${atomicToDecimal(value, 18)} ETH`;

/**
 * Without a known token there are no decimals to scale by, so the bare number is shown: 5n reads
 * "5 units".
 */
function amountOf(amount: bigint, token: Asset | null) {
  return token ? `${atomicToDecimal(amount, token.decimals)} ${token.ticker}` : `${amount} units`;
}

/** As people read it. */
function rowsOf(intent: EthTxIntent): string[][] {
  // There is no default, so a new kind of intent fails to compile here until somebody decides how
  // it reads.
  switch (intent.kind) {
    case 'nativeTransfer':
      return [
        ['To', short(intent.to)],
        ['Amount', ether(intent.value)],
      ];
    case 'tokenTransfer':
    case 'tokenApprove': {
      const { contract, token } = intent;
      const first = ['Token', token?.ticker ?? `Unknown token · ${short(contract)}`];
      return intent.kind === 'tokenTransfer'
        ? [first, ['To', short(intent.to)], ['Amount', amountOf(intent.amount, token)]]
        : [
            first,
            ['Spender', short(intent.spender)],
            ['Allowance', intent.unlimited ? 'Unlimited' : amountOf(intent.amount, token)],
          ];
    }
    case 'contractCall':
      return [
        ['Contract', short(intent.to)],
        ...(intent.value > 0n ? [['Value', ether(intent.value)]] : []),
        ...(intent.selector ? [['Function', intent.selector]] : []),
        ['Data', intent.dataLength === 1 ? '1 byte' : `${intent.dataLength} bytes`],
      ];
  }
}

test.each(vectors.transactions)('shows $what', ({ data, records, rows, to, value }) => {
  const intent = decodeEthCalldata(data, to, tokens, BigInt(value));
  expect(rowsOf(intent)).toEqual(rows);
  const row = historyRowFor(intent);
  // `row &&` lets null through for a transaction that leaves no history row. The amount becomes
  // text because JSON has no bigint.
  expect(row && [`${row.amount}`, row.asset.id]).toEqual(records);
});

const wallet = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const payee = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';
/**
 * One ABI word: 64 hex digits, filled up with zeros on the left. The digits are hexadecimal, so
 * word('60') is 96, the length of three words.
 */
const word = (digits: string) => digits.replace('0x', '').toLowerCase().padStart(64, '0');

test.each([
  ['transferFrom', `23b872dd${word(wallet)}${word(payee)}${word('5')}`, 'tokenTransfer'],
  ['transferFrom and one byte more', `23b872dd${word(wallet)}${word(payee)}${word('5')}00`, 'tokenTransfer'],
  ['move', `bb35783b${word(wallet)}${word(payee)}${word('5')}`, 'tokenTransfer'],
  ['safeTransferFrom', `42842e0e${word(wallet)}${word(payee)}${word('5')}`, 'tokenTransfer'],
  [
    'safeTransferFrom with a message',
    `b88d4fde${word(wallet)}${word(payee)}${word('5')}${word('80')}${word('0')}`,
    'tokenTransfer',
  ],
  ['push', `b753a98c${word(payee)}${word('5')}`, 'tokenTransfer'],
  ['transferAndCall', `4000aea0${word(payee)}${word('5')}${word('60')}${word('0')}`, 'tokenTransfer'],
  [
    'transferFrom of the tokens of others',
    `23b872dd${word(payee)}${word(wallet)}${word('5')}`,
    'contractCall',
  ],
])('tells whose tokens leave by %s', (_, data, kind) => {
  // The first token of the vectors has to be the one at the address below, or `token` would not
  // match.
  const [token] = tokens;
  const to = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
  // The wallet goes in with small letters and `payee` comes back with its checksum, so neither
  // comparison nor result may depend on how the input was written.
  const intent = decodeEthCalldata(`0x${data}`, to, tokens, 0n, wallet.toLowerCase());
  expect(intent).toMatchObject(kind === 'contractCall' ? { kind } : { kind, to: payee, amount: 5n, token });
});

test.each([
  ['increaseAllowance', `39509351${word(payee)}${'f'.repeat(64)}`, true],
  ['increaseApproval', `d73dd623${word(payee)}${'f'.repeat(64)}`, true],
  ['setApprovalForAll', `a22cb465${word(payee)}${word('1')}`, true],
  ['its end', `a22cb465${word(payee)}${word('0')}`, false],
  ['authorizeOperator', `959b8c3f${word(payee)}`, true],
])('tells who may take everything after %s', (_, data, unlimited) => {
  const intent = decodeEthCalldata(`0x${data}`, payee, [], 0n, wallet);
  expect(intent).toMatchObject({ kind: 'tokenApprove', spender: payee, unlimited });
});

/**
 * Puts 24 digits of 1 before the address, where ABI encoding has zeros.
 */
const dirty = (address: string) => word(address).replace(/^0{24}/, '1'.repeat(24));

test.each([
  ['a payment', `a9059cbb${word(payee)}${word('5')}`, true],
  ['a byte more', `a9059cbb${word(payee)}${word('5')}00`, false],
  ['a byte less', `a9059cbb${word(payee)}${word('5')}`.slice(0, -2), false],
  ['another account behind it', `095ea7b3${word(payee)}${word('5')}${word(wallet)}`, false],
  ['something before the account', `095ea7b3${dirty(payee)}${word('5')}`, false],
  ['something before the owner', `23b872dd${dirty(wallet)}${word(payee)}${word('5')}`, false],
  ['an empty message', `4000aea0${word(payee)}${word('5')}${word('60')}${word('0')}`, true],
  ['a message', `4000aea0${word(payee)}${word('5')}${word('60')}${word('1')}${'ab'.padEnd(64, '0')}`, false],
  ['a message elsewhere', `4000aea0${word(payee)}${word('5')}${word('80')}${word('0')}${word('0')}`, false],
])('says when a contract may find more than the arguments in a call: %s', (_, data, isWhole) => {
  const isOddAt = (contract: string) => {
    const intent = decodeEthCalldata(`0x${data}`, contract, tokens, 0n, wallet);
    // Asks whether the key is there, not what it holds: a whole call must come without `isOdd`.
    return 'isOdd' in intent;
  };
  expect(isOddAt(payee)).toBe(!isWhole);
  // At a contract that the wallet knows, only "a message" stays odd. The pattern wants the name to
  // end in "message", which leaves out "a message elsewhere", and the empty message is whole.
  expect(isOddAt('0xdAC17F958D2ee523a2206206994597C13D831ec7')).toBe(/message$/.test(_) && !isWhole);
});

test('tells which of a collection leave, and how many of them', () => {
  // After both accounts come the number 7 and the amount 2. The a0 is 160, five words on, where
  // the message begins with its length of zero.
  const data = `0xf242432a${word(wallet)}${word(payee)}${word('7')}${word('2')}${word('a0')}${word('0')}`;
  const intent = decodeEthCalldata(data, payee, [], 0n, wallet);
  expect(intent).toMatchObject({ kind: 'tokenTransfer', to: payee, number: 7n, amount: 2n });
});

test('what Permit2 allows is told by the token; a contract that only speaks like it is believed nothing', () => {
  const usdt = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
  // Token, spender, amount and a last word of zero. Forty times f is the largest number of 160
  // bits, and counts as unlimited although the word could hold more.
  const words = [usdt, payee, 'f'.repeat(40), '0'].map(word).join('');
  const permit2 = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
  expect(decodeEthCalldata(`0x87517c45${words}`, permit2, tokens, 0n, wallet)).toMatchObject({
    kind: 'tokenApprove',
    contract: usdt,
    token: tokens[0],
    spender: payee,
    unlimited: true,
  });
  expect(decodeEthCalldata(`0x87517c45${words}`, payee, tokens, 0n, wallet).kind).toBe('contractCall');
});
