/*
 * Builds the parameters, sends them through `sendRequest` and reads the hash from the reply.
 * Unclear failures have become `BroadcastUncertainException` by the time they get here, so only a
 * clear refusal can turn into `PreHf4OutputsException`.
 */
import { RpcException } from '../../error/exceptions';
import { PreHf4OutputsException } from '../../error/pre_hf4_outputs';
import type { TransferOrder } from '../wallet_capabilities';
import { sendRequest } from './send_request';
import { buildTransferParams, isPreHf4OutputsRefusal, parseTransferResult } from './transfer_request';
import type { WalletWorker } from './wallet_worker';

/** Pays, and gives the transaction's hash. */
export async function sendTransfer(
  worker: Pick<WalletWorker, 'invoke' | 'isClosing'>,
  order: Omit<TransferOrder, 'options'>,
): Promise<string> {
  // An amount or fee out of range throws here, before the engine is asked.
  const params = buildTransferParams(order);
  try {
    return parseTransferResult(await sendRequest(worker, 'transfer', params));
  } catch (error) {
    if (error instanceof RpcException && isPreHf4OutputsRefusal(error.message)) {
      throw new PreHf4OutputsException(error.message);
    }
    throw error;
  }
}
