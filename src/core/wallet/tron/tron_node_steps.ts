import { HttpFailure } from '#/platform/http/http_client';
import { FormatException } from '#/toolkit/format_exception';
import { delay } from '#/toolkit/timers';
import { NetworkException } from '../../error/exceptions';
import { TransactionException } from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { nodeTrouble } from '../node_trouble';
import type { TronAccess } from './tron_access';
import { TronRpcException } from './tron_rpc_exception';

const retryPauseMs = 3_000;

/** The node itself is well, but can't hand a transaction on to the network. */
export class TronRelayException extends Error {
  override readonly name = 'TronRelayException';
}

export function isTransportError(error: unknown): error is HttpFailure | TronRelayException {
  return error instanceof HttpFailure || error instanceof TronRelayException;
}

/** Runs a step again when the node gives no answer, first there and then at another one. */
export async function withTransportRetry<T>(access: TronAccess, step: () => Promise<T>): Promise<T> {
  try {
    return await step();
  } catch (error) {
    if (!isTransportError(error)) {
      throw error;
    }
    AppLogger.d(`TRON send step failed, retrying: ${transportSummary(error)}`);
  }
  await delay(retryPauseMs);
  try {
    return await step();
  } catch (error) {
    if (!isTransportError(error)) {
      throw error;
    }
    if (!(await access.leaveNode())) {
      throw new NetworkException(transportSummary(error));
    }
  }
  try {
    return await step();
  } catch (error) {
    throw isTransportError(error) ? new NetworkException(transportSummary(error)) : error;
  }
}

/** The same for what contracts are asked, with a sentence for every refusal. */
export async function contractStep<T>(access: TronAccess, step: () => Promise<T>): Promise<T> {
  try {
    return await withTransportRetry(access, step);
  } catch (error) {
    if (error instanceof TronRpcException) {
      throw new TransactionException(`The TRON node refused: ${error.message}`);
    }
    throw error instanceof FormatException
      ? new TransactionException(`The TRON node's answer couldn't be read: ${error.message}`)
      : error;
  }
}

/** The end of a sentence that tells why a node gave no answer. */
export function transportSummary(error: HttpFailure | TronRelayException): string {
  return error instanceof TronRelayException
    ? `the TRON node could not relay the transaction (${error.message})`
    : nodeTrouble('TRON', error);
}
