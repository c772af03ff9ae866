import type { DeviceClock } from '#/platform/clock/device_clock';
import { Turns } from '#/toolkit/turns';
import { CoinType } from '../../coins/coin_type';
import { type AppException, WalletClosedException } from '../../error/exceptions';
import {
  BroadcastUncertainException,
  RepeatedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import { isJsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { mayHaveArrived } from '../may_have_arrived';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import type { PaymentNews } from '../payments/payment_under_way';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import { waitForReceipt } from '../payments/wait_for_receipt';
import type { EvmAccess } from './evm_access';
import { readMinedCount, waitsForAnother } from './evm_chain_reads';
import { transportSummary } from './evm_node_errors';
import { EvmPendingTransaction, type StagedEvmTransaction } from './evm_pending_transaction';
import type { EvmRpc } from './evm_rpc_client';
import { EvmRpcException } from './evm_rpc_exception';
import { requireSigningSession } from './evm_session';
import { hexToInt } from './hex_quantity';

const longestWaitMs = 180_000;
/** Nobody undoes a block that has so many above it. */
const finalDepth = 12;

/** How nodes say that they have a transaction already. A letter before it changes the meaning: "unknown transaction". */
const heldAlready = /(?<![a-z])(already ?known|known transaction|already imported|already exists)/i;

export interface ContractCallReceipt {
  /** False: it was mined and failed, and its fee is spent. */
  readonly isSuccess: boolean;
}

interface EvmSendsParts {
  readonly access: EvmAccess;
  readonly clock: DeviceClock;
  readonly file: PaymentFile;
  /** The latest block that the wallet has read, or 0. */
  readonly tip: () => number;
  /** Something has left, or may have. */
  readonly onSent: () => void;
}

/** Hands signed transactions to the network. The limit of a payment is its number, of which the chain takes one. */
export class EvmSends {
  readonly payments: PaymentsUnderWay<StoredPayment>;
  readonly #parts: EvmSendsParts;
  readonly #turns = new Turns();

  constructor(parts: EvmSendsParts) {
    this.#parts = parts;
    const { clock, file, onSent, tip } = parts;
    this.payments = new PaymentsUnderWay({
      coin: CoinType.ethereum,
      clock,
      book: file,
      handOver: (payment) => this.#handOver(payment),
      newsOf: (payments) => this.#newsOf(payments),
      excludesRivals: true,
      readAt: tip,
      onNews: onSent,
    });
  }

  /** What nobody has is excluded by its number, and by no other one: it may just have been mined with it. */
  async prepare(order: string, stage: () => Promise<StagedEvmTransaction>): Promise<EvmPendingTransaction> {
    const earlier = await this.payments.admit(order);
    const staged = await stage();
    if (earlier && BigInt(earlier.limit) !== staged.nonce) {
      throw new RepeatedPaymentException(`${earlier.txId} may have arrived`);
    }
    return new EvmPendingTransaction(staged, (transaction) => this.#send(transaction, order));
  }

  /** One after the other: of two that were built with the same number, the second must know of the first. */
  #send(staged: StagedEvmTransaction, order: string): Promise<string> {
    return this.#turns.take(async () => {
      const { access, clock } = this.#parts;
      const { hash } = staged.signed;
      requireSigningSession(access, staged.isCurrent);
      const { fee: feeAtomic, nonce, signed, spending } = staged;
      const rivals = this.payments.all.filter(
        ({ fate, limit, txId }) => fate === 'open' && BigInt(limit) === nonce && txId !== hash,
      );
      await this.#ensureNoneWaits(rivals);
      const row = spending && { ...spending, assetId: spending.asset.id, feeAtomic };
      const sentAt = clock.now();
      await this.payments.send(
        newPayment({ txId: hash, order, sentAt, raw: signed.raw, limit: Number(nonce), row }),
      );
      await Promise.all(rivals.map((rival) => this.payments.giveUp(rival)));
      return hash;
    });
  }

  /** Throws after three minutes without one, and when the wallet is closed. */
  async waitForReceipt(hash: string): Promise<ContractCallReceipt> {
    const { access, clock } = this.#parts;
    const { isSuccess } = await waitForReceipt({
      clock,
      isClosed: () => access.isClosed,
      limitMs: longestWaitMs,
      ask: async () => receiptOf(await access.rpc(), hash),
      tooLate: 'Timed out waiting for the transaction to confirm; check it on an explorer before retrying',
    });
    return { isSuccess };
  }

  /** Another one with the same number would take the place of what waits to be mined, or still could. */
  async #ensureNoneWaits(rivals: readonly StoredPayment[]): Promise<void> {
    for (const rival of rivals) {
      const isThere = await this.#handOver(rival).catch((error) => {
        if (error instanceof BroadcastUncertainException) {
          throw new TransactionException(`Broadcast failed: ${error.message}`);
        }
        return false;
      });
      if (isThere) {
        throw waitsForAnother();
      }
    }
  }

  async #handOver({ raw, txId }: StoredPayment): Promise<boolean> {
    const rpc = await this.#nodeForSending();
    try {
      const answer = await rpc.call('eth_sendRawTransaction', [raw]);
      if (typeof answer !== 'string' || answer.toLowerCase() !== txId) {
        throw new TypeError('the node named another transaction');
      }
    } catch (error) {
      const reason = error instanceof EvmRpcException ? error.message : transportSummary(error);
      const isHeld = error instanceof EvmRpcException ? await networkHolds(rpc, txId, reason) : null;
      if (isHeld === false || (isHeld === null && !mayHaveArrived(error))) {
        throw new TransactionException(`Broadcast failed: ${reason}`);
      }
      if (isHeld === null) {
        throw new BroadcastUncertainException(`No answer to the Ethereum send ${txId}: ${reason}`);
      }
      AppLogger.i(`Ethereum: ${txId} is already with the network (${reason})`);
    }
    return true;
  }

  async #nodeForSending(): Promise<EvmRpc> {
    const { access } = this.#parts;
    try {
      const rpc = await access.rpc();
      requireSigningSession(access);
      return rpc;
    } catch (error) {
      throw notSent(error);
    }
  }

  async #newsOf(payments: readonly StoredPayment[]): Promise<readonly PaymentNews<StoredPayment>[]> {
    const { access } = this.#parts;
    const rpc = await access.rpc();
    const { address } = access.account();
    const tip = hexToInt(await rpc.call('eth_blockNumber'));
    // Some nodes forget what was: they can only tell what is mined.
    const finalCount = await readMinedCount(rpc, address, Math.max(0, tip - finalDepth)).catch(() => 0n);
    return Promise.all(
      payments.map(async ({ limit, txId }) => {
        const receipt = await receiptOf(rpc, txId);
        if (!receipt) {
          return { fate: BigInt(limit) < finalCount ? 'void' : 'open' };
        }
        const { isSuccess, landedAt } = receipt;
        const isFinal = tip - landedAt >= finalDepth;
        return { fate: isSuccess ? (isFinal ? 'final' : 'landed') : 'failed', landedAt };
      }),
    );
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

async function receiptOf(rpc: EvmRpc, hash: string) {
  const receipt = await rpc.call('eth_getTransactionReceipt', [hash]);
  return isJsonObject(receipt)
    ? { isSuccess: /^(0x)?0*1$/.test(String(receipt.status)), landedAt: hexToInt(receipt.blockNumber) }
    : null;
}

/** Whether the network has a transaction that the node refuses. Null: nobody knows. */
async function networkHolds(rpc: EvmRpc, hash: string, refusal: string): Promise<boolean | null> {
  if (heldAlready.test(refusal)) {
    return true;
  }
  if (BroadcastUncertainException.looksLikeTimeout(refusal)) {
    return null;
  }
  try {
    return (await rpc.call('eth_getTransactionByHash', [hash])) !== null;
  } catch (error) {
    AppLogger.w(`Ethereum: could not look up ${hash} after "${refusal}": ${error}`);
    return null;
  }
}
