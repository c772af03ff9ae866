import { NetworkException, WalletException } from '../../error/exceptions';
import { InsufficientFundsException } from '../../error/transaction_errors';
import type { MoneroApi } from './monero_api';

const largest = 2n ** 63n - 1n;

export interface MoneroTransferRequest {
  /** Left out of account in a sweep. */
  readonly amount: bigint;
  readonly address: string;
  /** Sends all there is. Default: false. */
  readonly sweep?: boolean;
}

/** A transaction that the engine has built and signed. */
export interface MoneroPending {
  /** The engine that has built it. Another one may have another payment under the same handle. */
  readonly api: MoneroApi;
  readonly handle: number;
  readonly amount: bigint;
  readonly fee: bigint;
  readonly txId: string;
  /** What is sent. */
  readonly bytes: string;
}

export async function buildTransaction(
  api: MoneroApi,
  wallet: number,
  { amount, address, sweep = false }: MoneroTransferRequest,
): Promise<MoneroPending> {
  const handle = await api.call('createTransaction', wallet, moneroEngineAmount(amount, sweep), address);
  if ((await api.call('pendingStatus', handle)) !== 0) {
    throw moneroBuildException(await api.call('pendingError', handle));
  }
  return {
    api,
    handle,
    fee: await api.call('pendingFee', handle),
    amount: await api.call('pendingAmount', handle),
    txId: await api.call('pendingTxid', handle),
    bytes: await api.call('pendingBytes', handle),
  };
}

/** The engine takes 0 for all there is, so nothing else may become 0. */
function moneroEngineAmount(amount: bigint, sweep: boolean): bigint {
  if (sweep) {
    return 0n;
  }
  if (amount < 1n || amount > largest) {
    throw new WalletException(`Monero amount out of engine range: ${amount}`);
  }
  return amount;
}

function moneroBuildException(error: string): Error {
  const message = `Monero transfer build failed: ${error}`;
  if (/not enough money|no unlocked balance|cannot pay for itself/i.test(error)) {
    return new InsufficientFundsException(message);
  }
  return /no connection to daemon|failed to get/i.test(error)
    ? new NetworkException(message)
    : new WalletException(message);
}
