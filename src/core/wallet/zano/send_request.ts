import { AppException, RpcException, WalletClosedException } from '../../error/exceptions';
import { BroadcastUncertainException } from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import type { WalletWorker } from './wallet_worker';

const spendingMethods = new Set(['transfer', 'register_alias', 'burn_asset', 'ionic_swap_accept_proposal']);

/**
 * Asks the engine for something. What costs money ends in a `BroadcastUncertainException` unless the engine clearly did
 * it or clearly refused: people who read that it failed pay again.
 */
export async function sendRequest(
  worker: Pick<WalletWorker, 'invoke' | 'isClosing'>,
  method: string,
  params: JsonObject,
): Promise<JsonObject> {
  try {
    return await worker.invoke(method, params);
  } catch (error) {
    if (
      error instanceof AppException &&
      spendingMethods.has(method) &&
      mayHaveLeft(error, worker.isClosing)
    ) {
      throw new BroadcastUncertainException(error.message);
    }
    throw error;
  }
}

/** `isClosing`: the engine may have been reset under the call, and then says of any work that it failed. */
function mayHaveLeft(error: AppException, isClosing: boolean): boolean {
  if (error instanceof WalletClosedException || error instanceof EngineStoppedException) {
    return false; // The engine never saw it.
  }
  const isRefusal = error instanceof RpcException && !isClosing;
  return !isRefusal || tellsOfLostAnswer(error.message);
}

/** The engine says "no connection" too when the daemon took the transaction and its answer was lost. */
function tellsOfLostAnswer(message: string): boolean {
  return (
    BroadcastUncertainException.looksLikeTimeout(message) || /no connection to (the )?daemon/i.test(message)
  );
}
