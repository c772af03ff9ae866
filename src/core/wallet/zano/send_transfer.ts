import {
  BroadcastUncertainException,
  PreHf4OutputsException,
  RpcException,
  WalletClosedException,
  WalletException,
} from '../../error/exceptions';
import type { JsonObject } from '../../utils/json_object';
import type { TransferOrder } from '../wallet_capabilities';
import { EngineStoppedException } from './engine_stopped_exception';
import { buildTransferParams, isPreHf4OutputsRefusal, parseTransferResult } from './transfer_request';
import type { WalletWorker } from './wallet_worker';

/** Pays, and gives the transaction's hash. */
export async function sendTransfer(
  worker: Pick<WalletWorker, 'invoke'>,
  order: Omit<TransferOrder, 'options'>,
): Promise<string> {
  const params = buildTransferParams(order);
  return parseTransferResult(await invokeTransfer(worker, params));
}

async function invokeTransfer(worker: Pick<WalletWorker, 'invoke'>, params: JsonObject): Promise<JsonObject> {
  try {
    return await worker.invoke('transfer', params);
  } catch (error) {
    if (error instanceof RpcException && isPreHf4OutputsRefusal(error.message)) {
      throw new PreHf4OutputsException(error.message);
    }
    // The engine took the order, but its answer was lost or can't be read.
    if (error instanceof WalletException && !hasNotLeft(error)) {
      throw new BroadcastUncertainException(error.message);
    }
    throw error;
  }
}

function hasNotLeft(error: WalletException): boolean {
  return error instanceof WalletClosedException || error instanceof EngineStoppedException;
}
