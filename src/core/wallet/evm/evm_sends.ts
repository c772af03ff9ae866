import type { DeviceClock } from '#/platform/clock/device_clock';
import { delay } from '#/toolkit/timers';
import { Turns } from '#/toolkit/turns';
import { type AppException, WalletClosedException } from '../../error/exceptions';
import { BroadcastUncertainException, TransactionException } from '../../error/transaction_errors';
import { isJsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { mayHaveArrived } from '../may_have_arrived';
import { WalletTransfer } from '../wallet_transfer';
import type { EvmAccess } from './evm_access';
import { waitsForAnother } from './evm_chain_reads';
import { transportSummary } from './evm_node_errors';
import type { StagedEvmTransaction } from './evm_pending_transaction';
import type { EvmRpc } from './evm_rpc_client';
import { EvmRpcException } from './evm_rpc_exception';
import { requireSigningSession } from './evm_session';

const receiptPollMs = 3_000;
const longestWaitMs = 180_000;

/** How nodes say that they have a transaction already. A letter before it changes the meaning: "unknown transaction". */
const heldAlready = /(?<![a-z])(already ?known|known transaction|already imported|already exists)/i;

export interface ContractCallReceipt {
  /** False: it was mined and failed, and its fee is spent. */
  readonly isSuccess: boolean;
}

interface UnlistedTransfer {
  readonly nonce: bigint;
  readonly transfer: WalletTransfer;
}

interface EvmSendsParts {
  readonly access: EvmAccess;
  readonly clock: DeviceClock;
  /** Something has left, or may have. */
  readonly onSent: () => void;
}

/** Hands signed transactions to the network, and follows the last one until it is mined. */
export class EvmSends {
  readonly #parts: EvmSendsParts;
  readonly #turns = new Turns();
  #pendingHash: string | null = null;
  #unlisted: readonly UnlistedTransfer[] = [];

  constructor(parts: EvmSendsParts) {
    this.#parts = parts;
  }

  /** What was paid and isn't in the history yet, the newest first. An indexer can lag behind by several payments. */
  get unlistedTransfers(): readonly WalletTransfer[] {
    return this.#unlisted.map(({ transfer }) => transfer);
  }

  /** The history has these transactions now. Their hashes are in small letters. */
  onListed(hashes: ReadonlySet<string>): void {
    this.#unlisted = this.#unlisted.filter(({ transfer }) => !hashes.has(transfer.txId.toLowerCase()));
  }

  /** One after the other: of two that were built with the same number, the second must know of the first. */
  send(staged: StagedEvmTransaction): Promise<string> {
    return this.#turns.take(() => this.#send(staged));
  }

  /** Looks whether the last transaction is mined. */
  async pollReceipt(rpc: EvmRpc): Promise<void> {
    const hash = this.#pendingHash;
    if (hash === null) {
      return;
    }
    const receipt = await rpc.call('eth_getTransactionReceipt', [hash]);
    if (isJsonObject(receipt)) {
      AppLogger.i(`Ethereum: pending ${hash} mined (status ${receipt.status})`);
      this.#forgetHash(hash);
    }
  }

  /** Throws after three minutes without one, and when the wallet is closed. */
  async waitForReceipt(hash: string): Promise<ContractCallReceipt> {
    const { access, clock } = this.#parts;
    const deadline = clock.elapsed() + longestWaitMs;
    while (!access.isClosed) {
      const receipt = await this.#receiptOf(hash);
      if (receipt) {
        this.#forgetHash(hash);
        return receipt;
      }
      if (clock.elapsed() > deadline) {
        throw new TransactionException(
          'Timed out waiting for the transaction to confirm; check it on an explorer before retrying',
        );
      }
      await delay(receiptPollMs);
    }
    throw new WalletClosedException('Ethereum wallet closed while waiting for a receipt');
  }

  async #send(staged: StagedEvmTransaction): Promise<string> {
    const { access } = this.#parts;
    const { hash, raw } = staged.signed;
    requireSigningSession(access, staged.isCurrent);
    const rpc = await this.#nodeForSending();
    await this.#ensureNoneWaits(rpc, hash);
    requireSigningSession(access, staged.isCurrent);
    try {
      await handOver(rpc, raw, hash);
    } catch (error) {
      if (error instanceof EvmRpcException) {
        await this.#settleRefusal(rpc, staged, error);
      } else if (mayHaveArrived(error)) {
        throw this.#uncertain(staged, transportSummary(error));
      } else {
        throw new TransactionException(`Broadcast failed: ${transportSummary(error)}`);
      }
    }
    this.#record(staged);
    return hash;
  }

  async #nodeForSending(): Promise<EvmRpc> {
    try {
      return await this.#parts.access.rpc();
    } catch (error) {
      throw notSent(error);
    }
  }

  /** What was built before the last payment left has the same number, and with a higher fee it would take its place. */
  async #ensureNoneWaits(rpc: EvmRpc, hash: string): Promise<void> {
    const last = this.#pendingHash;
    if (last === null || last === hash) {
      return;
    }
    const transaction = await rpc.call('eth_getTransactionByHash', [last]).catch((error) => {
      throw notSent(error);
    });
    if (isJsonObject(transaction) && (transaction.blockNumber ?? null) === null) {
      throw waitsForAnother();
    }
  }

  /** Ends quietly when the network has the transaction all the same. */
  async #settleRefusal(
    rpc: EvmRpc,
    staged: StagedEvmTransaction,
    { message }: EvmRpcException,
  ): Promise<void> {
    const { hash } = staged.signed;
    const isHeld = await networkHolds(rpc, hash, message);
    if (isHeld === null) {
      throw this.#uncertain(staged, message);
    }
    if (!isHeld) {
      throw new TransactionException(`Broadcast failed: ${message}`);
    }
    AppLogger.i(`Ethereum: ${hash} is already with the network (${message})`);
  }

  #uncertain(staged: StagedEvmTransaction, reason: string): BroadcastUncertainException {
    this.#record(staged);
    return new BroadcastUncertainException(`No answer to the Ethereum send ${staged.signed.hash}: ${reason}`);
  }

  #record({ fee, nonce, signed, spending }: StagedEvmTransaction): void {
    this.#pendingHash = signed.hash;
    // Of two with the same number the chain takes one. The earlier one didn't arrive, or this couldn't have been built.
    this.#unlisted = this.#unlisted.filter((earlier) => earlier.nonce !== nonce);
    if (spending) {
      const transfer = new WalletTransfer({
        txId: signed.hash,
        assetId: spending.asset.id,
        amount: spending.amount,
        incoming: false,
        confirmations: 0,
        timestamp: new Date(this.#parts.clock.now()),
        feeAtomic: fee,
        purpose: spending.purpose,
      });
      this.#unlisted = [{ nonce, transfer }, ...this.#unlisted];
    }
    this.#parts.onSent();
  }

  async #receiptOf(hash: string): Promise<ContractCallReceipt | null> {
    try {
      const rpc = await this.#parts.access.rpc();
      const receipt = await rpc.call('eth_getTransactionReceipt', [hash]);
      return isJsonObject(receipt) ? { isSuccess: /^(0x)?0*1$/.test(String(receipt.status)) } : null;
    } catch (error) {
      if (error instanceof WalletClosedException) {
        throw error;
      }
      AppLogger.d(`EvmWallet: receipt poll for ${hash} failed (retrying): ${error}`);
      return null;
    }
  }

  #forgetHash(hash: string): void {
    if (this.#pendingHash?.toLowerCase() === hash.toLowerCase()) {
      this.#pendingHash = null;
    }
  }
}

/** For a transaction that is still here. */
function notSent(error: unknown): AppException {
  if (error instanceof WalletClosedException) {
    return error;
  }
  const reason = error instanceof EvmRpcException ? error.message : transportSummary(error);
  return new TransactionException(`Broadcast failed: ${reason}`);
}

/** Throws unless the node says that it has taken this transaction. */
async function handOver(rpc: EvmRpc, raw: string, hash: string): Promise<void> {
  const answer = await rpc.call('eth_sendRawTransaction', [raw]);
  if (typeof answer !== 'string' || answer.toLowerCase() !== hash) {
    throw new TypeError('the node named another transaction');
  }
}

/** Whether the network has a transaction that the node refuses. Null: nobody knows. */
async function networkHolds(rpc: EvmRpc, hash: string, refusal: string): Promise<boolean | null> {
  if (heldAlready.test(refusal)) {
    return true;
  }
  if (BroadcastUncertainException.looksLikeTimeout(refusal)) {
    return null;
  }
  if (!/nonce too low|oldnonce/i.test(refusal)) {
    return false;
  }
  try {
    return (await rpc.call('eth_getTransactionByHash', [hash])) !== null;
  } catch (error) {
    AppLogger.w(`Ethereum: could not look up ${hash} after "${refusal}": ${error}`);
    return null;
  }
}
