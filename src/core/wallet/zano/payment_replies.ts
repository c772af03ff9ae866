/*
 * Reads the engine's answers about payments and throws when a transaction or its state is missing,
 * so that no default passes for a real answer.
 */
import type { ZanoTransactionState } from '#/platform/engines/zano_calls';
import { TransactionException } from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { asBigInt, asInt, objectsOf, textOrEmpty } from '../engine/engine_value';

/**
 * The `Record` type makes the compiler ask for an entry here when a state is added to the union.
 */
const states: Readonly<Record<ZanoTransactionState['state'], true>> = {
  none: true,
  pool: true,
  block: true,
  void: true,
};

/** The answer to "build_transaction". */
export function parseSignedTransaction(reply: JsonObject) {
  const txId = textOrEmpty(reply.tx_id);
  const blob = textOrEmpty(reply.tx_blob);
  if (txId === '' || blob === '') {
    throw new TransactionException('build_transaction did not return a transaction');
  }
  return { txId, blob, fee: asBigInt(reply.fee) };
}

/** The answer to "get_transaction_states", in the order of these ids. */
export function parseTransactionStates(reply: JsonObject, txIds: readonly string[]) {
  // Looked up by id, so the order of the reply doesn't matter.
  const told = new Map(objectsOf(reply.transactions).map((one) => [one.tx_id, one]));
  return {
    height: asInt(reply.height),
    states: txIds.map((txId) => {
      // An id that the reply lacks gives no state and throws below.
      const { height, state } = told.get(txId) ?? {};
      // `in` would also accept inherited names such as "toString".
      if (typeof state !== 'string' || !Object.hasOwn(states, state)) {
        throw new TransactionException(`get_transaction_states did not tell the state of ${txId}`);
      }
      return { state: state as ZanoTransactionState['state'], height: asInt(height) };
    }),
  };
}
