import { HttpFailure } from '#/platform/http/http_client';
import {
  InsufficientFundsException,
  TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import type { EvmRpcException } from './evm_rpc_exception';

const timeouts: ReadonlySet<string> = new Set(['connectTimeout', 'sendTimeout', 'receiveTimeout']);

/** The end of a sentence that tells why a node gave no answer. */
export function transportSummary(error: unknown): string {
  if (!(error instanceof HttpFailure)) {
    return String(error);
  }
  const { kind, status } = error;
  if (status === 429) {
    return 'the Ethereum node is rate-limiting requests — wait a moment and try again, or switch nodes in Settings';
  }
  if (status !== null) {
    return `the Ethereum node answered HTTP ${status} — try again, or switch nodes in Settings`;
  }
  return `the Ethereum node ${timeouts.has(kind) ? 'timed out' : 'could not be reached'} — check your connection or switch nodes in Settings`;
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
