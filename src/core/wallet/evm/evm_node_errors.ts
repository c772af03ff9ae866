import { HttpFailure } from '#/platform/http/http_client';
import { type AppException, NetworkException } from '../../error/exceptions';
import {
  InsufficientFundsException,
  TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import { nodeTrouble } from '../node_trouble';
import type { EvmRpcException } from './evm_rpc_exception';

/** The end of a sentence that tells why a node gave no answer. */
export function transportSummary(error: unknown): string {
  return error instanceof HttpFailure ? nodeTrouble('Ethereum', error) : String(error);
}

/** For what didn't leave the device, or brought nothing back. */
export function nodeFailure(failure: string, error: unknown): AppException {
  const Kind = error instanceof HttpFailure ? NetworkException : TransactionException;
  return new Kind(`${failure}: ${transportSummary(error)}`);
}

/** What a node's refusal means while a transaction is built. */
export function refusalWhileStaging({ message }: EvmRpcException): TransactionException {
  if (/insufficient funds/i.test(message)) {
    return new InsufficientFundsException('Insufficient funds for this amount plus the network fee');
  }
  return /revert/i.test(message)
    ? new TransferRejectedException(`The destination contract rejected the transfer: ${message}`)
    : new TransactionException(`The node rejected the transaction: ${message}`);
}
