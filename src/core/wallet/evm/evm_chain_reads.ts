import { PendingTransactionException, TransactionException } from '../../error/transaction_errors';
import { decodeAbiUint } from '../accounts/abi_answers';
import { erc20BalanceOfCallData } from '../accounts/erc20_call_data';
import { type FeeHistory, parseFeeHistory } from './evm_fees';
import type { ReplacedTransaction } from './evm_pending_transaction';
import type { EvmRpc } from './evm_rpc_client';
import { bigIntToHex, hexToBigInt } from './hex_quantity';

// What has to be known of the chain before a transaction is signed.

const plainTransferGas = 21_000n;

export interface GasQuestion {
  readonly from: string;
  readonly to: string;
  readonly value: bigint;
  readonly data?: string;
}

/**
 * For what is asked at the same time, because a node can take many seconds for each answer. Of several failures the first
 * in the list is told, whichever came first, and nobody waits for those behind it.
 */
export async function allAtOnce<T extends readonly unknown[]>(
  reads: readonly [...{ [Place in keyof T]: Promise<T[Place]> }],
): Promise<T> {
  void Promise.allSettled(reads);
  for (const read of reads) {
    await read;
  }
  return (await Promise.all(reads)) as unknown as T;
}

/** Throws without a base fee. */
export async function readBaseFee(rpc: EvmRpc): Promise<bigint> {
  const { baseFee }: FeeHistory = parseFeeHistory(await rpc.call('eth_feeHistory', ['0x1', 'latest', [50]]));
  if (baseFee <= 0n) {
    throw new TransactionException('The node reported no base fee; try again or switch nodes');
  }
  return baseFee;
}

/** A call may need more than the estimate, because others change the contract before it is mined. */
export async function estimateGas(rpc: EvmRpc, { value, ...question }: GasQuestion): Promise<bigint> {
  const estimate = hexToBigInt(
    await rpc.call('eth_estimateGas', [{ ...question, value: bigIntToHex(value) }]),
  );
  return estimate <= plainTransferGas ? plainTransferGas : (estimate * 12n) / 10n;
}

export async function readEther(rpc: EvmRpc, address: string): Promise<bigint> {
  return hexToBigInt(await rpc.call('eth_getBalance', [address, 'latest']));
}

/** Null: the contract's answer is no number. */
export async function readErc20Balance(rpc: EvmRpc, contract: string, owner: string): Promise<bigint | null> {
  const question = { to: contract, data: erc20BalanceOfCallData(owner) };
  const answer = await rpc.call('eth_call', [question, 'latest']);
  return typeof answer === 'string' ? decodeAbiUint(answer) : null;
}

/** The number that the account's next transaction gets. Throws while another one waits to be mined, unless it makes room. */
export async function readFreeNonce(
  rpc: EvmRpc,
  address: string,
  replaced: ReplacedTransaction | null,
): Promise<bigint> {
  if (replaced) {
    return replaced.nonce;
  }
  const [mined, pending] = await Promise.all([readMinedCount(rpc, address), readNonce(rpc, address)]);
  if (mined < pending) {
    throw waitsForAnother();
  }
  return pending;
}

/** How many of the account's transactions were mined, up to this block. */
export async function readMinedCount(rpc: EvmRpc, address: string): Promise<bigint> {
  return hexToBigInt(await rpc.call('eth_getTransactionCount', [address, 'latest']));
}

/** How many the account has made, with those that wait to be mined. */
export async function readNonce(rpc: EvmRpc, address: string): Promise<bigint> {
  return hexToBigInt(await rpc.call('eth_getTransactionCount', [address, 'pending']));
}

export function waitsForAnother(): PendingTransactionException {
  return new PendingTransactionException(
    'Waiting for your pending transaction to confirm — Ethereum transactions confirm in order, so a new send has to wait for it',
  );
}
