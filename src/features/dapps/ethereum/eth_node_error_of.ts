import { ContractRevertException, PendingTransactionException } from '#/core/error/transaction_errors';
import { EvmRpcException } from '#/core/wallet/evm/evm_rpc_exception';
import { walletErrorOf } from '../frame/ask_wallet';
import { EthRpcError } from '../frame/eth_rpc_error';

/** What a page reads of an error: web apps go by the node's code and by what a contract said. */
export function ethNodeErrorOf(error: unknown): EthRpcError {
  if (error instanceof EvmRpcException) {
    return new EthRpcError(error.code ?? -32000, error.message, error.data ?? undefined);
  }
  if (error instanceof ContractRevertException) {
    return new EthRpcError(-32000, error.message, error.revertData ?? undefined);
  }
  if (error instanceof PendingTransactionException) {
    // Pages show this to people, who may have to wait, and must not pay twice.
    return new EthRpcError(-32000, error.toFailure().localizedMessage());
  }
  return walletErrorOf(error);
}
