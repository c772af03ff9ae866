import { NetworkException, WalletException } from '../../error/exceptions';
import { BroadcastUncertainException, PendingTransactionException } from '../../error/transaction_errors';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import type { MoneroPending } from './build_transaction';
import type { MoneroApi } from './monero_api';

/** Sends the transaction and gives its id. */
export async function commitTransaction(api: MoneroApi, pending: MoneroPending): Promise<string> {
  if (api !== pending.api) {
    throw new WalletException('Monero transfer broadcast failed: the wallet was opened anew; build it again');
  }
  const error = await sendingError(api, pending.handle);
  if (error === null) {
    return pending.txId;
  }
  throw moneroSendException(error);
}

async function sendingError(api: MoneroApi, pending: number): Promise<string | null> {
  try {
    return (await api.call('pendingCommit', pending)) ? null : await api.call('pendingError', pending);
  } catch (error) {
    if (error instanceof EngineStoppedException) {
      throw error;
    }
    // The engine ended on the way: nobody knows how far it came.
    throw new BroadcastUncertainException(`Monero transfer broadcast failed: ${error}`);
  }
}

/** The engine tells by its words what became of the payment. */
function moneroSendException(error: string): Error {
  const message = `Monero transfer broadcast failed: ${error}`;
  if (error === '' || BroadcastUncertainException.looksLikeTimeout(error)) {
    return new BroadcastUncertainException(message);
  }
  if (error.includes('nothing was sent')) {
    return new NetworkException(message);
  }
  // An earlier payment, also one from another device, has the same coins and is in no block that the wallet knows.
  return error.includes('double spend')
    ? new PendingTransactionException(message)
    : new WalletException(message);
}
