/*
 * Decides whether a transaction may join those that wait, and which of them it pushes out. It only
 * reads the index: the caller forgets the rivals and adds the newcomer. The order of the tests
 * settles which refusal is heard when several apply.
 */
import type { ChainRules, ChainTransaction } from './chain_rules';
import { sumOf, type TransactionIndex } from './transaction_index';
import { TransactionRefusal } from './transaction_refusal';

/**
 * Throws a `TransactionRefusal` with the words of real nodes unless they would take it. Gives the ids of those that
 * have to make room for it.
 */
export function checkTransaction(
  transaction: ChainTransaction,
  index: TransactionIndex,
  rules: ChainRules,
): readonly string[] {
  const { id, inputs, outputs, size } = transaction;
  if (index.get(id)) {
    throw new TransactionRefusal(index.heightOf(id) > 0 ? rules.alreadyMined : 'txn-already-in-mempool');
  }
  // A coin counts as spent only once its spender is mined. If the spender still waits, the coin
  // passes here and the spender becomes a rival below.
  const coins = inputs.map((outpoint) => {
    const coin = index.coinAt(outpoint);
    if (!coin || index.heightOf(index.spenderOf(outpoint) ?? '') > 0) {
      throw new TransactionRefusal('bad-txns-inputs-missingorspent');
    }
    return coin;
  });
  const fee = sumOf(coins) - sumOf(outputs);
  if (fee < 0n) {
    throw new TransactionRefusal('bad-txns-in-belowout');
  }
  // At least 1 satoshi for each byte of size.
  if (fee < size) {
    throw new TransactionRefusal(`min relay fee not met, ${fee} < ${size}`);
  }
  const reason = rules.refusalOf(transaction, coins);
  if (reason !== null) {
    throw new TransactionRefusal(reason);
  }
  // One rival may spend several of the same coins, and its fee must count once.
  const rivals = [...new Set(inputs.flatMap((outpoint) => index.spenderOf(outpoint) ?? []))];
  if (rivals.length > 0 && !rules.allowsReplacement) {
    throw new TransactionRefusal('txn-mempool-conflict');
  }
  const feeOfRivals = rivals.reduce((sum, rival) => sum + index.feeOf(rival), 0n);
  // The newcomer pays for all it pushes out and for its own size: against a rival's fee of 1,000,
  // one of 141 bytes needs 1,141.
  if (rivals.length > 0 && fee < feeOfRivals + BigInt(size)) {
    throw new TransactionRefusal(`insufficient fee, rejecting replacement ${id}`);
  }
  return rivals;
}
