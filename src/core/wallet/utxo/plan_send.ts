import { nativeAsset } from '../../assets/native_asset';
import type { CoinType } from '../../coins/coin_type';
import { TooManyCoinsException } from '../../error/too_many_coins';
import { InsufficientFundsException, type TransactionException } from '../../error/transaction_errors';
import { outpoint } from './parsed_transaction';
import { type InputSize, sendSize } from './send_size';
import type { UtxoCoin } from './utxo_coin';

/** Nodes don't pass on larger ones. */
const largestSize = 100_000;

export interface SendOrder {
  readonly coin: CoinType;
  /** Null sends all there is. */
  readonly amount: bigint | null;
  /** Those that may be spent. */
  readonly coins: readonly UtxoCoin[];
  /**
   * The outputs that each payment spends which was given up. Other servers can still have it, so a coin of each is spent
   * now: then it can't arrive beside this one.
   */
  readonly givenUp?: readonly (readonly string[])[];
  readonly inputSize: InputSize;
  /** Satoshis for each virtual byte. */
  readonly feeRate: number;
  /** The length of the script that locks what is paid, and the least that it may hold. */
  readonly destination: OutputRule;
  readonly change: OutputRule;
}

export interface OutputRule {
  readonly scriptLength: number;
  /** Less than this is dust, which nodes refuse. */
  readonly minimum: bigint;
}

/** The coins are worth `amount`, `change` and `fee` together. */
export interface SendPlan {
  readonly inputs: readonly UtxoCoin[];
  readonly amount: bigint;
  /** Null: nothing returns. */
  readonly change: bigint | null;
  readonly fee: bigint;
}

/** Chooses the coins of a payment, the largest first. The amount itself is no dust: its sender has looked. */
export function planSend(order: SendOrder): SendPlan {
  const { amount, givenUp = [] } = order;
  const byValue = [...order.coins].sort(byWorth);
  const isOf = (names: readonly string[]) => (coin: UtxoCoin) =>
    names.includes(outpoint(coin.txid, coin.index));
  const due = new Set(givenUp.flatMap((names) => byValue.find(isOf(names)) ?? []));
  const sorted = { ...order, coins: [...due, ...byValue.filter((coin) => !due.has(coin))] };
  return amount === null ? planSweep(sorted) : planAmount(sorted, amount, due.size);
}

function planSweep(order: SendOrder): SendPlan {
  const { coin, coins: inputs, destination } = order;
  if (inputs.length === 0) {
    throw new InsufficientFundsException(`No spendable ${coin.displayName} to send`);
  }
  const fee = feeOf(order, inputs.length, [destination]);
  const amount = worthOf(inputs) - fee;
  if (amount < destination.minimum) {
    throw new InsufficientFundsException(`The ${coin.displayName} balance does not cover the network fee`);
  }
  return { inputs, amount, change: null, fee };
}

function planAmount(order: SendOrder, amount: bigint, fewestCoins: number): SendPlan {
  const { change, coin, coins, destination } = order;
  let sum = 0n;
  for (const [index, { value }] of coins.entries()) {
    sum += value;
    if (sum < amount || index + 1 < fewestCoins) {
      continue;
    }
    const inputs = coins.slice(0, index + 1);
    const rest = sum - amount;
    const feeWithChange = feeOf(order, inputs.length, [destination, change]);
    if (rest - feeWithChange >= change.minimum) {
      return { inputs, amount, change: rest - feeWithChange, fee: feeWithChange };
    }
    if (rest >= feeOf(order, inputs.length, [destination])) {
      return { inputs, amount, change: null, fee: rest };
    }
  }
  throw new InsufficientFundsException(`Not enough ${coin.displayName} for this amount and its network fee`);
}

/** The whole fee is rounded up, not its rate: nodes count fractions of it too. */
function feeOf(order: SendOrder, inputCount: number, outputs: readonly OutputRule[]): bigint {
  const size = sizeOf(order, inputCount, outputs);
  if (size > largestSize) {
    throw tooManyCoins(order, inputCount);
  }
  return BigInt(Math.ceil((Math.round(order.feeRate * 1000) * size) / 1000));
}

function sizeOf({ inputSize }: SendOrder, inputCount: number, outputs: readonly OutputRule[]): number {
  const lengths = outputs.map(({ scriptLength }) => scriptLength);
  return sendSize(inputSize, inputCount, lengths);
}

function tooManyCoins(order: SendOrder, inputCount: number): TransactionException {
  const { change, coin, coins, destination } = order;
  let fitting = inputCount;
  // With change, because people type in what they are told here.
  while (sizeOf(order, fitting, [destination, change]) > largestSize) {
    fitting -= 1;
  }
  const most = worthOf(coins.slice(0, fitting)) - feeOf(order, fitting, [destination]);
  return most < destination.minimum
    ? new InsufficientFundsException(`The ${coin.displayName} balance does not cover the network fee`)
    : new TooManyCoinsException(
        `A ${coin.displayName} send spending ${inputCount} coins is too large to relay`,
        nativeAsset(coin),
        most,
      );
}

const worthOf = (coins: readonly UtxoCoin[]): bigint => coins.reduce((sum, { value }) => sum + value, 0n);

/** Among equals the confirmed ones, then in an order that is always the same. */
function byWorth(a: UtxoCoin, b: UtxoCoin): number {
  if (a.value !== b.value) {
    return a.value > b.value ? -1 : 1;
  }
  const confirmed = Number(b.height > 0) - Number(a.height > 0);
  return confirmed || compareText(a.txid, b.txid) || a.index - b.index;
}

function compareText(a: string, b: string): number {
  return a < b ? -1 : Number(a > b);
}
