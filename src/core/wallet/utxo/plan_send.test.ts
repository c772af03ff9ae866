import { expect, test } from 'vitest';
import { CoinType } from '../../coins/coin_type';
import { TooManyCoinsException } from '../../error/too_many_coins';
import { bitcoinChain } from '../bitcoin/bitcoin_chain';
import { bitcoinCashInputSize } from '../bitcoin_cash/bitcoin_cash_send_size';
import { planSend, type SendOrder } from './plan_send';
import type { UtxoCoin } from './utxo_coin';

const script = { chain: 'receive', index: 0, address: '', script: '', scriptHash: '' } as const;
const coin = (value: number, other: Partial<UtxoCoin> = {}): UtxoCoin => ({
  txid: 'a',
  index: 0,
  value: BigInt(value),
  height: 1,
  script,
  hasTokens: false,
  isImmature: false,
  ...other,
});

const output = { scriptLength: 25, minimum: 546n };
const plan = (amount: number | null, coins: readonly UtxoCoin[], other: Partial<SendOrder> = {}) => {
  const { inputs, ...figures } = planSend({
    coin: CoinType.bitcoinCash,
    amount: amount === null ? null : BigInt(amount),
    coins,
    inputSize: bitcoinCashInputSize,
    feeRate: 1,
    destination: output,
    change: output,
    ...other,
  });
  expect(inputs.reduce((sum, { value }) => sum + value, 0n)).toBe(
    figures.amount + (figures.change ?? 0n) + figures.fee,
  );
  return { ...figures, inputs: inputs.map(({ txid, index }) => `${txid}${index}`).join(' ') };
};

test.each([
  [9_000, { change: 775n, fee: 225n }],
  [9_229, { change: 546n, fee: 225n }],
  [9_230, { change: null, fee: 770n }],
  [9_809, { change: null, fee: 191n }],
  [null, { amount: 9_809n, change: null, fee: 191n }],
])('%s of a coin of 10,000', (amount, expected) => {
  expect(plan(amount, [coin(10_000)])).toMatchObject(expected);
});

test('the largest coins go first, and among equals the confirmed ones', () => {
  const coins = [
    coin(2_000, { txid: 'd' }),
    coin(5_000, { txid: 'c', height: 0 }),
    coin(5_000, { txid: 'b', index: 1 }),
    coin(5_000, { txid: 'b', index: 0 }),
  ];
  expect(plan(12_000, coins).inputs).toBe('b0 b1 c0');
  expect(plan(null, coins).inputs).toBe('b0 b1 c0 d0');
});

test('a coin of each payment that was given up goes first', () => {
  const coins = [
    coin(9_000, { txid: 'a' }),
    coin(1_000, { txid: 'b' }),
    coin(2_000, { txid: 'b', index: 1 }),
    coin(3_000, { txid: 'c' }),
  ];
  const givenUp = [['b:0', 'b:1'], ['c:0'], ['gone:0']];
  expect(plan(600, coins, { givenUp }).inputs).toBe('b1 c0');
  expect(plan(9_500, coins, { givenUp }).inputs).toBe('b1 c0 a0');
});

test.each([
  [9_810, [coin(10_000)], 'Not enough Bitcoin Cash for this amount and its network fee'],
  [600, [], 'Not enough Bitcoin Cash for this amount and its network fee'],
  [null, [], 'No spendable Bitcoin Cash to send'],
  [null, [coin(736)], 'The Bitcoin Cash balance does not cover the network fee'],
  [null, Array(680).fill(coin(1_000)), 'A Bitcoin Cash send spending 680 coins is too large to relay'],
])('%s of too little or too many coins are refused', (amount, coins, message) => {
  expect(() => plan(amount, coins)).toThrow(message);
});

test('679 coins are just small enough', () => {
  expect(plan(null, Array(679).fill(coin(1_000))).fee).toBe(99_859n);
});

test('whoever has more coins is told how much can be sent at once', () => {
  const coins = Array.from({ length: 2_000 }, (_, place) => coin(1_000 + place));
  const refusalOf = (amount: number | null) => {
    try {
      return plan(amount, coins);
    } catch (error) {
      return error;
    }
  };
  const refusal = refusalOf(null);
  expect(refusal).toBeInstanceOf(TooManyCoinsException);
  const { most } = refusal as TooManyCoinsException;
  expect(plan(Number(most), coins).amount).toBe(most);
  expect(refusalOf(Number(most) + 1)).toMatchObject({ most });
});

test.each([
  ['bip84', 1, 141n],
  ['bip84', 1.1, 156n],
  ['bip49', 1, 164n],
  ['bip44', 1, 222n],
] as const)(
  'a fee counts the virtual bytes of %s, at a rate of %d, and is rounded up',
  (path, feeRate, fee) => {
    const witnessOutput = { scriptLength: 22, minimum: 294n };
    const bitcoin = {
      coin: CoinType.bitcoin,
      inputSize: bitcoinChain.inputSizes[path],
      destination: witnessOutput,
      change: path === 'bip44' ? output : witnessOutput,
    };
    expect(plan(5_000, [coin(10_000)], { ...bitcoin, feeRate }).fee).toBe(fee);
  },
);
