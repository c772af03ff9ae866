/*
 * Turns a wallet's view of a transaction into the plain objects that callers of the engine get: a
 * row for the history, and the details with its coins. Both follow one rule: who spends in a
 * transaction can read all its outputs, others only what is theirs or public.
 */
import type { ZcashEngineTransaction, ZcashTransactionDetails } from '#/platform/engines/zcash_calls';
import { sumOf } from './ledger';
import type { Coin } from './transaction';
import type { OwnTransaction } from './wallet_view';

export function describeTransaction(
  { isMined, notes, spends, transaction }: OwnTransaction,
  row: number,
): ZcashEngineTransaction {
  const { height, id, isPoolMigration, outputs, time } = transaction;
  // Who pays knows what it has written to others.
  const readable = spends.length > 0 ? outputs : notes;
  // The value is what the wallet gains. If it spends 10 and gets 3 back as change, that is -7,
  // with the fee in it.
  return {
    row,
    txid: id,
    height: isMined ? height : 0,
    time: isMined ? Math.floor(time.getTime() / 1000) : 0,
    value: sumOf(notes) - sumOf(spends),
    memo: readable.find(({ memo }) => memo !== '')?.memo ?? '',
    isPoolMigration,
  };
}

export function detailsOf({ notes, spends, transaction }: OwnTransaction): ZcashTransactionDetails {
  // Outputs of pool 0 are transparent, thus open to everybody. `includes` compares by identity, so
  // `notes` has to hold the same objects as `outputs`.
  const isVisible = (coin: Coin) => spends.length > 0 || coin.pool === 0 || notes.includes(coin);
  return {
    spends: spends.map(describeCoin),
    notes: notes.map(describeCoin),
    outputs: transaction.outputs
      .filter(isVisible)
      .map((coin) => ({ ...describeCoin(coin), address: coin.address })),
  };
}

export const describeCoin = ({ amount, pool }: Pick<Coin, 'amount' | 'pool'>) => ({ pool, value: amount });
